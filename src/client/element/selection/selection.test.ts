import { expect, it } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { endUndoOperation, startUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { updatePresentationModeSettings } from '../../workspace/presentation/presentationActions.ts';
import { PRESENTATION_MODE_START } from '../../workspace/presentation/presentationConstants.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { finishEditingElement } from '../editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { getCaptionEditorId, getMainEditorId, getMainEditorKey } from '../editing/elementEditorUtils.ts';
import { registerLinkViews } from '../link/index.ts';
import { handleSelectionModeSelectElement } from './elementSelectionActions.ts';
import { getSelectedRenderedElements, isSelectionAdditive } from './selectedElementsSelector.ts';
import {
  changeSelectionTo,
  deselectAllElements,
  releaseAll,
  selectElements,
  selectOnlyElements,
  setSelectionAdditive,
} from './selectionActions.ts';
import { getEventSelectionMode } from './selectionUtils.ts';

const setUp = () =>
  createBoardStore(
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board') },
    ...['1', '2', '3', '4', '5'].map((id, score) => ({ id, location: inList('column', score) })),
    { id: 'x', location: onCanvas('board') },
    { id: 'y', location: onCanvas('board') },
  );

// "+" holds the modifier for adding, "^" Shift.
it.each([
  ['x y', 'y'],
  ['y +x', 'y x'],
  ['x +y +x', 'y'],
  ['x ^y', 'x y'],
  ['2 ^4', '2 3 4'],
  ['x +3 ^5 ^2', 'x 3 2'],
  ['4 +2 +2 ^5', '4 5'],
  ['2 +2 ^4', '4'],
  ['1 +3 3 ^4', '3 4'],
])('the clicks %s select %s', (clicks, expected) => {
  const { dispatch, selectedIds } = setUp();
  for (const click of clicks.split(' ')) {
    const isAdding = click.startsWith('+');
    const mode = getEventSelectionMode({ shiftKey: click.startsWith('^'), ctrlKey: isAdding, metaKey: isAdding });
    dispatch(handleSelectionModeSelectElement(click.slice(-1), mode));
  }
  expect(selectedIds().join(' ')).toBe(expected);
});

it('keeps the selection through a deselect-all only while an operation is open', () => {
  const { dispatch, selectedIds } = setUp();
  dispatch(selectElements({ ids: ['x'] }));
  dispatch(startUndoOperation('move'));
  dispatch(deselectAllElements());
  expect(selectedIds()).toEqual(['x']);
  dispatch(endUndoOperation());
  dispatch(deselectAllElements());
  expect(selectedIds()).toEqual([]);
});

it('leaves out the comments that a presentation hides, and the lines that join them', () => {
  const line = { id: 'line', elementType: 'LINE', content: { start: { elementId: 'thread' } } } as const;
  const { dispatch, selectedIds } = createBoardStore(
    { id: 'x' },
    { id: 'thread', elementType: 'COMMENT_THREAD' },
    line,
  );
  dispatch({ type: PRESENTATION_MODE_START });
  for (const hideComments of [true, false]) {
    dispatch(updatePresentationModeSettings({ hideComments }));
    dispatch(changeSelectionTo(new Set(['x', 'thread', 'line'])));
    expect(selectedIds()).toEqual(hideComments ? ['x'] : ['x', 'thread', 'line']);
  }
});

it('lets taps add to the selection until it is replaced', () => {
  const { dispatch, getState, selectedIds } = setUp();
  const isAdditive = () => isSelectionAdditive(getState());
  dispatch(setSelectionAdditive(true));
  expect(isAdditive()).toBe(false);

  dispatch(selectElements({ ids: ['x'] }));
  dispatch(setSelectionAdditive(true));
  dispatch(releaseAll({ shiftKey: false, ctrlKey: false, metaKey: false }));
  expect([isAdditive(), selectedIds()]).toEqual([true, ['x']]);

  dispatch(selectOnlyElements({ ids: ['y'] }));
  dispatch(releaseAll({ shiftKey: false, ctrlKey: false, metaKey: false }));
  expect([isAdditive(), selectedIds()]).toEqual([false, []]);
});

it.each<[string, Action | AppThunk, string | null]>([
  ['selecting it again', selectOnlyElements({ ids: ['1'] }), '1'],
  ['selecting another too', selectElements({ ids: ['2'] }), null],
  ["somebody else's selection", { ...selectElements({ ids: ['2'] }), ...{ remote: true } }, '1'],
  ['the late end of another editor', finishEditingElement('2'), '1'],
  ['its own end', finishEditingElement('1'), null],
  ['trashing its column', moveElementsToTrash({ currentBoardId: 'board', elementId: 'column' }), null],
])('what is edited after %s', (_name, action, expected) => {
  const { dispatch, getState } = setUp();
  dispatch(selectElements({ ids: ['1'] }));
  dispatch(editElement({ id: '1' }));
  dispatch(action);
  expect(getCurrentlyEditingId(getState())).toBe(expected);
});

it('tells apart the editors of one element', () => {
  registerLinkViews();
  const element = { id: 'a', elementType: 'LINK' } as const;
  expect([
    getMainEditorId({ element }),
    getMainEditorKey({ element, isModalView: true }),
    getCaptionEditorId({ element, isModalView: true, isFocusedForegroundElement: true }),
  ]).toEqual(['a-LINK', 'LINK_TITLE-MODAL', 'a-CAPTION-FOCUS']);
});

it('gives selected aliases and clones as they are drawn, and leaves out what is gone', () => {
  const { dispatch, getState } = createBoardStore(
    { id: 'inner', elementType: 'BOARD', content: { title: 'Live', color: 'red' } },
    { id: 'alias', elementType: 'ALIAS', content: { linkTo: 'inner', originalTitle: 'Old', title: '', color: 'blue' } },
    { id: 'note', content: { textContent: 'Milk', width: 20 } },
    { id: 'clone', elementType: 'CLONE', content: { linkTo: 'note', width: 30 } },
  );
  dispatch(selectElements({ ids: ['alias', 'gone', 'clone'] }));
  expect(getSelectedRenderedElements(getState()).toJS()).toMatchObject([
    { id: 'alias', content: { title: 'Live', color: 'blue' } },
    { id: 'clone', elementType: 'CARD', isClone: true, content: { textContent: 'Milk', width: 30 } },
  ]);
});

it('deletes outright only what is empty and serves nothing else', () => {
  const { dispatch, element } = createBoardStore(
    { id: 'empty', content: {} },
    { id: 'full', content: { textContent: 'Milk' } },
    { id: 'cloned', content: { hasClones: true } },
    { id: 'host', content: {} },
    { id: 'thread', elementType: 'COMMENT_THREAD', location: { parentId: 'host', section: 'ATTACHED' } },
  );
  const elementIds = ['empty', 'full', 'cloned', 'host', 'thread'];
  dispatch(moveElementsToTrash({ currentBoardId: 'board', elementIds }));
  expect(elementIds.map((id) => getParentId(element(id)))).toEqual([
    undefined,
    'board-trash',
    'board-trash',
    'board-trash',
    'host',
  ]);
});
