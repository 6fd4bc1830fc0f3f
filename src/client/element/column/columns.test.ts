import { afterEach, describe, expect, it, vi } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElementRecord, inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed, getIcon, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import type { ElementDragItem } from '../dnd/dndTypes.ts';
import { dropElements } from '../dnd/elementDropActions.ts';
import { buildDropMonitor } from '../dnd/testing/dropMonitor.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { selectElements } from '../selection/selectionActions.ts';
import { getElementChildIdsSorted } from '../selectors/elementChildrenSelector.ts';
import { convertColumnToBoard, groupSelectionInColumn, setColumnCollapsed } from './columnActions.ts';
import { columnCanDrop, showHover } from './columnDropTarget.ts';

vi.mock('../../components/elementIcon/elementIconService.ts', () => ({
  searchForIcon: () => Promise.reject(new Error('Offline')),
}));

function createStore(childIds: string, ...others: Partial<QVElement>[]) {
  const store = createBoardStore(
    { id: 'column', elementType: 'COLUMN', content: { title: 'Planting' } },
    ...[...childIds].map((id, at) => ({ id, location: inList('column', at * 64) })),
    ...others,
  );
  const getOrder = (elementId = 'column') => getElementChildIdsSorted()(store.getState(), { elementId }).join('');
  return { ...store, getOrder };
}

afterEach(() => vi.useRealTimers());

it('groups what fits of the selection from top to bottom, in one undo step', () => {
  vi.useFakeTimers();
  const store = createStore(
    '',
    { id: 'x', location: onCanvas('board', 2, 30) },
    { id: 'y', location: onCanvas('board', 8, 10) },
    { id: 'locked', content: { locked: true } },
  );
  store.dispatch(selectElements({ ids: ['x', 'y', 'locked', 'column'] }));
  store.dispatch(groupSelectionInColumn());
  vi.runOnlyPendingTimers();

  const [id = ''] = store.selectedIds();
  expect(store.getOrder(id)).toBe('yx');
  expect(store.element(id)?.toJS()).toMatchObject({ location: { position: { x: 8, y: 10 } } });
  expect(getCurrentlyEditingId(store.getState())).toBe(id);

  store.dispatch(undoAction());
  expect(store.element(id)).toBeUndefined();
  expect(['x', 'y'].map(store.element).map(getParentId)).toEqual(['board', 'board']);
});

it.each([
  ['', 'CLOSED'],
  ['ab', 'OPEN'],
])('turns a column of %j into a board whose inbox is %s, and back by one undo', async (childIds, inbox) => {
  const store = createStore(childIds);
  await store.dispatch(convertColumnToBoard({ elementId: 'column' }));
  expect(store.element('column')?.toJS()).toMatchObject({
    elementType: 'BOARD',
    content: { title: 'Planting', inbox },
  });

  store.dispatch(undoAction());
  expect(store.element('column')?.toJS()).toMatchObject({ elementType: 'COLUMN', content: { title: 'Planting' } });
  expect(store.getOrder()).toBe(childIds);
});

it('gives no icon to a column that an undo has brought back before one was found', async () => {
  const store = createStore('');
  const conversion = store.dispatch(convertColumnToBoard({ elementId: 'column' }));
  store.dispatch(undoAction());
  await conversion;
  expect(getIcon(store.element('column'))).toBeFalsy();
});

it('collapses for a reader without sending anything, even at an undo', () => {
  const store = createStore('a');
  store.dispatch(setColumnCollapsed({ id: 'column', collapsed: true, sync: false }));
  store.dispatch(undoAction());
  expect(getCollapsed(store.element('column'))).toBe(true);
  expect(store.dispatched.filter((action) => action.sync)).toEqual([]);
});

describe('a drag over a column', () => {
  it.each([
    [['COLUMN', 'CARD'], true, true],
    [['COLUMN', 'LINE', 'ANNOTATION'], true, false],
    [['CARD'], false, false],
  ] as const)('of %j is taken by an editable one (%s): %s', (types, isEditable, isTaken) => {
    const draggedElements = types.map((elementType) => buildElementRecord({ elementType }));
    expect(columnCanDrop({ isEditable }, buildDropMonitor({ draggedElements }))).toBe(isTaken);
  });

  it.each([
    { id: 'a', children: 'ab', isCollapsed: false, isShown: true },
    { id: 'b', children: 'ab', isCollapsed: false, isShown: false },
    { id: 'x', children: '', isCollapsed: false, isShown: false },
    { id: 'x', children: '', isCollapsed: true, isShown: true },
  ])('of $id shows at the foot of $children (collapsed: $isCollapsed): $isShown', ({ id, children, ...row }) => {
    const monitor = buildDropMonitor({ element: buildElementRecord({ id }) });
    expect(showHover(monitor, { ...row, childElementIds: [...children] })).toBe(row.isShown);
  });

  it.each([
    ['b', 1, 'abcd'],
    ['bc', 3, 'abcd'],
    ['d', undefined, 'abcd'],
    ['b', 3, 'acbd'],
    ['ac', 0, 'acbd'],
    ['xa', 0, 'xabcd'],
  ])('of %s, dropped at %s, makes %s, and moves only what changes', (ids, index, order) => {
    const store = createStore('abcd', { id: 'x' });
    const dropResult = { location: buildListLocation({ listId: 'column', index }), acceptedElementIds: [...ids] };
    store.dispatch(dropElements({ draggedElementIds: [...ids] } as ElementDragItem, dropResult));

    expect(store.getOrder()).toBe(order);
    expect(store.dispatched.some((action) => action.sync)).toBe(order !== 'abcd');
  });
});
