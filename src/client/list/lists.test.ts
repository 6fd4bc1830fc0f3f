import { describe, expect, it, vi } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { buildElementRecord, inList } from '#common/elements/testing/elementBuilder.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { DragItem } from '../element/dnd/dndTypes.ts';
import { buildDropMonitor } from '../element/dnd/testing/dropMonitor.ts';
import { handleSingleSelectElement } from '../element/selection/elementSelectionActions.ts';
import { selectElements } from '../element/selection/selectionActions.ts';
import { getInboxElementIds } from '../inbox/inboxSelector.ts';
import { createBoardStore } from '../testing/boardStore.ts';
import { listDropHoverFn, listDropLocationFn } from './dnd/listDropTargeting.ts';
import { createListElementManager } from './dnd/listElementManager.ts';
import { moveListSelection, stepListSelection } from './listShortcutActions.ts';

const LIST_TOP = 1000;
const listNode = { getBoundingClientRect: () => ({ top: LIST_TOP }) } as HTMLElement;

describe('the place under a drag', () => {
  const ranges = [50, 150, 250].map((range, index) => ({ id: 'abc'.charAt(index), range }));

  it.each([
    { dragged: 'x', y: 50, index: 0, shown: 0 },
    { dragged: 'x', y: 51, index: 1, shown: 1 },
    { dragged: 'x', y: 260, index: 3, shown: 3 },
    { dragged: 'x', y: 80, zoom: 0.5, index: 2, shown: 2 },
    { dragged: 'b', y: 40, index: 0, shown: 0 },
    { dragged: 'b', y: 60, index: 1, shown: undefined },
    { dragged: 'b', y: 200, index: 1, shown: undefined },
    { dragged: 'b', y: 200, showOwn: true, index: 1, shown: 1 },
    { dragged: 'b', y: 260, index: 3, shown: 3 },
    { dragged: 'bc', y: 260, index: 1, shown: 1 },
  ])('of $dragged at $y is $index, shown at $shown', ({ dragged, y, zoom = 1, showOwn, index, shown }) => {
    const item: DragItem = { draggedElementIds: [...dragged] };
    const props = {
      childElementIds: [...'abc'],
      showPlaceholderForDraggedElement: showOwn,
      getRangeArray: () => ranges,
      getContextZoomScale: () => zoom,
      setHoveredIndex: vi.fn(),
    };
    const monitor = buildDropMonitor(item, { canDrop: () => true, getClientOffset: () => ({ x: 0, y: LIST_TOP + y }) });

    listDropHoverFn(props, monitor, listNode);

    expect(item.index).toBe(index);
    expect(props.setHoveredIndex).toHaveBeenLastCalledWith(shown);
  });

  it('is measured once a drag, and again, without the drop place, when a child comes', () => {
    const previewRef: Parameters<typeof createListElementManager>[0] = { current: null };
    const { registerListElement, getRangeArray } = createListElementManager(previewRef);
    const dragStart = getCurrentTime();
    registerListElement({ id: 'a', getRange: () => 50 });

    const first = getRangeArray(dragStart);
    expect(getRangeArray(dragStart)).toBe(first);
    expect(getRangeArray(dragStart + 5000)).not.toBe(first);

    previewRef.current = { offsetTop: 100, offsetHeight: 60 };
    registerListElement({ id: 'b', getRange: () => 210 });
    expect(getRangeArray(dragStart).map(({ range }) => range)).toEqual([50, 150]);
  });
});

describe('a drop on a list', () => {
  function dropOn(owner: QVElement['elementType'], types: QVElement['elementType'][], didDrop = false) {
    const draggedElements = types.map((elementType) => buildElementRecord({ id: elementType, elementType }));
    const item = { element: draggedElements[0], draggedElements, draggedElementIds: getElementIds(draggedElements) };
    const props = { listId: 'list', childElementIds: ['a', 'b'], element: buildElementRecord({ elementType: owner }) };
    return listDropLocationFn(props, buildDropMonitor(item, { didDrop: () => didDrop }), listNode);
  }

  it.each([
    ['COLUMN', ['LINE', 'COLUMN', 'CARD'], { acceptedElementIds: ['CARD'] }],
    ['BOARD', ['LINE', 'COLUMN', 'CARD'], { acceptedElementIds: ['COLUMN', 'CARD'] }],
    ['COLUMN', ['TASK'], { wrapInTaskList: true }],
    ['TASK', ['TASK_LIST'], { unwrapTaskLists: true }],
    ['BOARD', ['CARD'], { location: { parentId: 'list', section: 'INBOX', position: { index: 2 } } }],
  ] as const)('of a %s takes %j as %j', (owner, types, result) => {
    expect(dropOn(owner, [...types])).toMatchObject(result);
  });

  it('leaves a to-do bare among to-dos, and leaves alone what a target inside has taken', () => {
    expect(dropOn('TASK_LIST', ['TASK'])?.wrapInTaskList).toBeUndefined();
    expect(dropOn('TASK_LIST', ['TASK'], true)).toBeUndefined();
  });
});

describe('the keyboard in a list', () => {
  const createStore = () =>
    createBoardStore(...[...'abcd'].map((id, at) => ({ id, location: inList('board', at * 8) })));

  it.each([
    ['Down', 'c'],
    ['Up Up', 'a'],
    ['+Down +Down +Down', 'bcd'],
    ['+Down +Up +Up', 'ab'],
    ['+Down Down', 'd'],
  ])('from b, %s selects %s', (presses, selected) => {
    const store = createStore();
    store.dispatch(handleSingleSelectElement('b'));
    for (const press of presses.split(' ')) {
      store.dispatch(stepListSelection({ key: `Arrow${press.replace('+', '')}`, shiftKey: press.startsWith('+') }));
    }
    expect(store.selectedIds().sort().join('')).toBe(selected);
  });

  it.each([
    ['b', 'ArrowDown', 'acbd'],
    ['cb', 'ArrowDown', 'adbc'],
    ['bd', 'ArrowUp', 'bdac'],
    ['a', 'ArrowUp', 'abcd'],
    ['d', 'ArrowDown', 'abcd'],
  ])('moves %s by %s to make %s', (selected, key, order) => {
    const store = createStore();
    store.dispatch(selectElements({ ids: [...selected] }));
    store.dispatch(moveListSelection({ key }));
    expect(getInboxElementIds(store.getState()).join('')).toBe(order);
  });
});
