import { render } from '@testing-library/react';
import type { DragDropManager } from 'dnd-core';
import { DndProvider } from 'react-dnd';
import { NativeTypes } from 'react-dnd-html5-backend';
import { Provider } from 'react-redux';
import { describe, expect, it, vi } from 'vitest';
import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { extendCanvas } from '../../canvas/dnd/extendCanvas.ts';
import { initialiseCanvas } from '../../canvas/store/canvasSizeActions.ts';
import { getCanvasSizePojo } from '../../canvas/store/canvasSizeSelector.ts';
import { openPopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { activePopupSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { getUndoOperation, selectCanRedo, selectCanUndo } from '../../utils/undoRedo/undoRedoSelector.ts';
import { startUndoOperation } from '../../utils/undoRedo/undoRedoStackActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { getSelectedElementIds } from '../selection/selectedElementsSelector.ts';
import { selectElements } from '../selection/selectionActions.ts';
import { getCurrentBoardCanvasOrigin } from '../selectors/currentBoardSelector.ts';
import { MOVE_OPERATION } from './dndConstants.ts';
import { beginDrag, finishDrag } from './dragLifecycleActions.ts';
import { useOutsideDragEnd } from './useOutsideDragEnd.ts';

vi.mock('../../analytics/errorReporting.ts');

describe('a drag that has made room on the canvas', () => {
  function dragIntoCorner() {
    const store = createBoardStore(
      { id: 'note', location: onCanvas('board', 5, 5) },
      { id: 'tile', elementType: 'BOARD', location: onCanvas('board', 9, 9) },
    );
    store.dispatch(moveElements({ moves: [{ id: 'note', location: onCanvas('board', 6, 6) }] }));
    store.dispatch(undoAction());
    const viewport = Object.assign(document.createElement('div'), { scrollLeft: 400 });
    store.dispatch(initialiseCanvas('board'));
    const look = () => ({
      origin: getCurrentBoardCanvasOrigin(store.getState()),
      size: getCanvasSizePojo(store.getState()),
      steps: [selectCanUndo(store.getState()), selectCanRedo(store.getState())],
    });
    const before = look();
    store.dispatch(extendCanvas('board', viewport, { x: 1, y: -1 }));
    store.dispatch(extendCanvas('board', viewport, { x: 1, y: -1 }));
    expect(look().origin.y).toBeLessThan(before.origin.y);
    return { ...store, look, before };
  }

  it('leaves no room and no step when it is called off, and what was undone can be redone', () => {
    const { dispatch, look, before } = dragIntoCorner();
    dispatch(finishDrag(null, () => []));
    expect(look()).toEqual(before);
    expect(before.steps).toEqual([false, true]);
  });

  it.each([
    ['a board on the way', onCanvas('tile', 0, -20)],
    ['a place that was there before', onCanvas('board', 8, 8)],
  ])('gives the room back when it ends on %s', (_place, location) => {
    const { dispatch, look, before } = dragIntoCorner();
    const land = () => {
      dispatch(moveElements({ moves: [{ id: 'note', location }] }));
      return ['note'];
    };
    dispatch(finishDrag({ location }, land));
    expect(look().origin).toEqual(before.origin);
    dispatch(undoAction());
    dispatch(redoAction());
    expect(look().origin).toEqual(before.origin);
  });

  it('keeps the room that it uses', () => {
    const { dispatch, look, before } = dragIntoCorner();
    const location = onCanvas('board', 0, -20);
    const land = () => {
      dispatch(moveElements({ moves: [{ id: 'note', location }] }));
      return ['note'];
    };
    dispatch(finishDrag({ location }, land));
    expect(look().origin.y).toBeLessThan(before.origin.y);
    expect(look().steps).toEqual([true, false]);
  });
});

it('selects what is dropped on a board that has opened on the way', () => {
  const { dispatch, getState } = createBoardStore(
    { id: 'inner', elementType: 'BOARD', location: onCanvas('board', 5, 5) },
    { id: 'note', location: onCanvas('board', 9, 9) },
  );
  dispatch(selectElements({ ids: ['inner'] }));
  dispatch(startUndoOperation(MOVE_OPERATION));
  dispatch(currentBoardIdSet({ boardId: 'inner' }));

  const location = onCanvas('inner', 2, 2);
  dispatch(finishDrag({ location }, () => ['note']));
  expect(getSelectedElementIds(getState()).toArray()).toEqual(['note']);
});

/** Starts a drag of this type. Answers the function that ends it, and whether the drag is still going on. */
function startDrag(type: string, store: ReturnType<typeof createBoardStore>, endDrag = () => {}) {
  let manager: DragDropManager | undefined;
  const connect = () => () => {};
  const backend = (given: DragDropManager) => {
    manager = given;
    const calls = { connectDragSource: connect, connectDragPreview: connect, connectDropTarget: connect };
    return { setup: connect, teardown: connect, profile: () => ({}), ...calls };
  };
  const Watcher = () => useOutsideDragEnd() ?? null;
  render(
    <Provider store={store as never}>
      <DndProvider backend={backend}>
        <Watcher />
      </DndProvider>
    </Provider>,
  );

  const source = { canDrag: () => true, beginDrag: () => ({}), isDragging: () => true, endDrag };
  const sourceId = manager?.getRegistry().addSource(type, source) ?? '';
  manager?.getActions().beginDrag([sourceId]);
  return { end: () => manager?.getActions().endDrag(), isDragging: () => manager?.getMonitor().isDragging() };
}

it('closes the undo step of a file that is dragged in and out again', () => {
  const store = createBoardStore();
  const { end } = startDrag(NativeTypes.FILE, store);
  store.dispatch(startUndoOperation('move'));
  end();
  expect(getUndoOperation(store.getState())).toBeNull();
});

it('ends a drag whose drop fails', () => {
  const store = createBoardStore();
  function land(): string[] {
    throw new Error('Cannot land');
  }
  const { end, isDragging } = startDrag(ELEMENT_DND_TYPE, store, () => store.dispatch(finishDrag({}, land)));
  end();
  expect(isDragging()).toBe(false);
});

it('closes the popup that a drag comes from only when the browser has begun the drag', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { dispatch, getState } = createBoardStore();
  const look = () => ({
    popups: activePopupSelector(getState()).size,
    isDragging: isDraggingSelector(getState()),
  });
  dispatch(openPopup(PopupId.ELEMENT_CREATE, null));

  dispatch(beginDrag({ scaledGrabOffset: { x: 0, y: 0 } }));
  expect(look()).toEqual({ popups: 1, isDragging: false });
  vi.runAllTimers();
  expect(look()).toEqual({ popups: 0, isDragging: true });

  dispatch(finishDrag(null, () => []));
  dispatch(beginDrag({ scaledGrabOffset: { x: 0, y: 0 } }));
  dispatch(finishDrag(null, () => []));
  vi.runAllTimers();
  expect(look()).toEqual({ popups: 0, isDragging: false });
  vi.useRealTimers();
});
