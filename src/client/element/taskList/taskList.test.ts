/*
 * Tests the to-do list on a board store: editing rows, emptying lists, drop places and pills.
 * openList turns a short outline into elements, and its outline method turns the rows back into
 * the same notation, so a test can compare the tree before and after an action as two strings.
 * Completion marks are read on the way in but not written on the way out.
 */
import { describe, expect, it } from 'vitest';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { getPlaceInGap } from '#common/taskLists/taskRows.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { getCurrentlyEditingEditorId, getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { handleSingleSelectElement } from '../selection/elementSelectionActions.ts';
import { deselectAllElements } from '../selection/selectionActions.ts';
import { assignTask, openPillPopup, returnFocusFromPillPopup, togglePill } from '../task/pills/taskPillActions.ts';
import { editTask } from '../task/taskActions.ts';
import { createTaskInEmptyTaskLists } from './taskCreationActions.ts';
import {
  deleteCompletedTasks,
  indentTask,
  insertTasks,
  joinToPreviousTask,
  moveTaskToTrash,
  unindentTask,
} from './taskListActions.ts';
import { getRowsUnder } from './taskListSelector.ts';

/** "a -b c!" is three to-dos: b is nested in a, and c is complete. The list is selected. */
function openList(outline: string, content = {}) {
  // Holds at each depth the id that a row of that depth is nested in. In "a -b c", a sets entry 1,
  // b reads it as its parent, and c reads entry 0, the list, then replaces entry 1.
  const parents = ['list'];
  const tasks = outline.split(' ').map((row, order): Partial<QVElement> => {
    const id = row.replace(/\W/g, '');
    // The id starts right after the dashes, so its position is the number of dashes: 2 for "--c".
    const depth = row.indexOf(id);
    parents[depth + 1] = id;
    const textContent = convertSimpleStringToTiptapContent(id);
    // The order counts through the whole outline and not among siblings. It still rises from
    // sibling to sibling, which is enough to sort them.
    const location = inList(parents[depth], order);
    return { id, elementType: 'TASK', location, content: { textContent, isComplete: row.endsWith('!') } };
  });
  const list = { id: 'list', elementType: 'TASK_LIST', location: onCanvas('board', 0, 0), content } as const;
  // Stored back to front, so that rows come out right only if they are sorted by location and not
  // by the order of insertion.
  const store = createBoardStore(list, ...tasks.toReversed());
  store.dispatch(handleSingleSelectElement('list'));

  const rows = () => getRowsUnder(store.getState(), 'list');
  // A to-do without text reads as "new", which is how created ones appear in the expected
  // outlines.
  const getText = (id: string) => getEditorJsonText(getTextContent(store.element(id))) || 'new';
  return {
    ...store,
    rows,
    editedId: () => getCurrentlyEditingId(store.getState()),
    outline: () =>
      rows()
        .map(({ id, depth }) => '-'.repeat(depth) + getText(id))
        .join(' '),
  };
}

const trashBackward = (elementId: string) => moveTaskToTrash({ elementId });
const trashForward = (elementId: string) => moveTaskToTrash({ elementId, forward: true });
const addBelow = (elementId: string) => insertTasks({ elementId, contents: [{}], transactionId: 1 });
/**
 * The 3 asks for more than is possible: a to-do can go only one level below the new one before it,
 * so it ends up at 2. The last two return to levels 1 and 0.
 */
const addNested = (elementId: string) =>
  insertTasks({ elementId, contents: [{}, {}, {}, {}], depths: [1, 3, 1, 0], transactionId: 1 });

describe('editing a list', () => {
  // Each case gives the outline before, the to-do acted on, the action, the outline after and the
  // id that is then edited. In the unindenting case b leaves a, and d, which followed b under a,
  // becomes a child of b after c, so no row changes its place.
  it.each<[string, string, string, (id: string) => AppThunk<unknown>, string, string]>([
    ['indenting takes the subtasks along', 'a -b c -d', 'c', indentTask, 'a -b -c --d', 'c'],
    ['unindenting keeps the order of the rows', 'a -b --c -d e', 'b', unindentTask, 'a b -c -d e', 'b'],
    ['a new to-do goes right under its row', 'a -b c', 'a', addBelow, 'a -new -b c', 'a'],
    ['nested to-dos keep their levels', 'a b', 'a', addNested, 'a -new --new -new new b', 'a'],
    ['nested to-dos come before those that are there', 'a -b c', 'a', addNested, 'a -new --new -new -new -b c', 'a'],
    [
      'no to-do is nested too deep',
      'a -b --c ---d ----e -----f',
      'e',
      addNested,
      'a -b --c ---d ----e -----new -----new -----new -----new -----f',
      'e',
    ],
    ['subtasks pass to the to-do before', 'a b -c -d', 'b', trashBackward, 'a -c -d', 'a'],
    ['a subtask that takes the caret is not its own parent', 'a b -c -d', 'b', trashForward, 'a c d', 'c'],
    ['the only top-level to-do leaves its subtasks', 'a -b --c', 'a', trashBackward, 'b -c', 'b'],
    ['after the last to-do the caret goes back', 'a b', 'b', trashForward, 'a', 'a'],
    ['joining keeps both texts and the subtasks', 'a b -c', 'b', joinToPreviousTask, 'ab -c', 'a'],
  ])('%s, in one undo step', (_name, before, id, act, after, editedId) => {
    const list = openList(before);
    // Trashing passes the editing on only if the removed to-do was being edited, so the caret has
    // to be in it first.
    list.dispatch(editTask({ id }));
    list.dispatch(act(id));
    expect([list.outline(), list.editedId()]).toEqual([after, editedId]);

    // A single undo must bring back both the tree and the edited to-do. It would fall short if an
    // action spread its steps over several transaction ids.
    list.dispatch(undoAction());
    expect([list.outline(), list.editedId()]).toEqual([before, id]);
  });

  // The reasons differ: a first sibling has none before it to go into, g is already at the deepest
  // level, a top-level to-do has no to-do around it to leave, and the first row has none above it
  // to join.
  it.each([
    ['a b', 'a', indentTask],
    ['a -b', 'b', indentTask],
    ['a -b --c ---d ----e -----f -----g', 'g', indentTask],
    ['a b', 'b', unindentTask],
    ['a b', 'a', joinToPreviousTask],
  ])('leaves %j as it is when %s has nowhere to go', (outline, id, act) => {
    const list = openList(outline);
    list.dispatch(act(id));
    expect(list.outline()).toBe(outline);
  });

  // Only a title that is both shown and filled in saves the list. Editing then passes to the list
  // itself, and otherwise nothing is left to edit.
  it.each([
    [{}, true, null],
    [{ showTitle: true, title: '' }, true, null],
    [{ showTitle: true, title: 'Paving' }, false, 'list'],
  ])('a list with %j goes with its last to-do: %s', (content, isTrashed, editedId) => {
    const list = openList('a', content);
    list.dispatch(editTask({ id: 'a' }));
    list.dispatch(trashBackward('a'));
    expect([isElementInTrashSection(list.element('list')), list.editedId()]).toEqual([isTrashed, editedId]);
  });

  // In the first case c is complete but stays, because d inside it is still open, while e goes. In
  // the second all to-dos go, and the list gets an empty one in their place.
  it.each([
    ['a! -b! c! -d -e!', 'c -d'],
    ['a! b!', 'new'],
  ])('deleting the completed of %j leaves %j', (before, after) => {
    const list = openList(before);
    list.dispatch(deleteCompletedTasks('list'));
    expect(list.outline()).toBe(after);
  });

  it('does not refill an empty list in the trash', () => {
    const list = openList('a');
    list.dispatch(moveElementsToTrash({ currentBoardId: 'board', elementId: 'list' }));
    // Takes the to-do out of the trashed list. The list is now truly empty, so only the check for
    // the trash keeps it from being refilled.
    list.dispatch(moveElements({ moves: [{ id: 'a', location: inList('board', 0) }] }));
    list.dispatch(createTaskInEmptyTaskLists(['list'], 1));
    expect(list.outline()).toBe('');
  });
});

// Gap n lies above row n, and gap 3 below the last row. The neighbours limit the depth: between a
// and b only 1 is possible, since b must stay under a, while between b and c an aim of 4 becomes
// 2. The index counts among the children of the new parent.
it.each([
  [0, 3, { parentId: 'list', index: 0, depth: 0 }],
  [1, 0, { parentId: 'a', index: 0, depth: 1 }],
  [2, 0, { parentId: 'list', index: 1, depth: 0 }],
  [2, 1, { parentId: 'a', index: 1, depth: 1 }],
  [2, 4, { parentId: 'b', index: 0, depth: 2 }],
  [3, -2, { parentId: 'list', index: 2, depth: 0 }],
])('a drop into gap %i of "a -b c", aimed at depth %i, lands at %j', (gap, depth, place) => {
  expect(getPlaceInGap(openList('a -b c').rows(), 'list', gap, depth)).toEqual(place);
});

describe('pills', () => {
  it('replaces the assignee, sends nothing for the same one, and forgets them with the pill', () => {
    const list = openList('a');
    list.dispatch(assignTask('a', { assigneeId: 'bo', assigneeName: 'Bo' }));
    list.dispatch(assignTask('a', { assigneeId: 'cy', assigneeName: 'Cy' }));
    // Counted after the second assignment, so that repeating it must add no action at all.
    const count = list.dispatched.length;
    list.dispatch(assignTask('a', { assigneeId: 'cy', assigneeName: 'Cy' }));

    expect(list.dispatched).toHaveLength(count);
    expect(getContent(list.element('a'))).toMatchObject({ assignments: [{ assigneeId: 'cy', assignerId: 'ada' }] });

    list.dispatch(togglePill('assignment', 'a'));
    expect(getContent(list.element('a'))).toMatchObject({ showAssignments: false, assignments: null });
  });

  it('keeps one popup open, also when the neighbours make way for its pill', () => {
    const list = openList('a');
    list.dispatch(openPillPopup('assignment', 'a'));
    list.dispatch(openPillPopup('due-date', 'a'));
    // The assignment popup has already given way to the due date. Its late return of focus must
    // not pull the editing back to the text.
    list.dispatch(returnFocusFromPillPopup('assignment', 'a'));
    list.dispatch(moveElements({ moves: [{ id: 'list', location: onCanvas('board', 0, 5) }] }));

    expect([...activePopupSelector(list.getState()).keys()]).toEqual(['task-due-date-a']);
    expect(getCurrentlyEditingEditorId(list.getState())).toBe('a-due-date');
  });

  it.each([
    [true, 'a-TASK'],
    [false, undefined],
  ])('returns to the text only in a selected list: %s', (isSelected, editorId) => {
    // openList leaves the list selected, so the other case has to deselect it first.
    const list = openList('a');
    if (!isSelected) list.dispatch(deselectAllElements());
    list.dispatch(openPillPopup('due-date', 'a'));
    list.dispatch(returnFocusFromPillPopup('due-date', 'a'));
    expect(getCurrentlyEditingEditorId(list.getState())).toBe(editorId);
  });
});
