import { act } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { setLiveDrawingPaths } from '#client/element/drawing/liveDrawing/liveDrawingActions.ts';
import { selectElements } from '#client/element/selection/selectionActions.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { removeCursor, updateCursor } from '#common/users/liveCursor/liveCursorActions.ts';
import type { LiveCursor } from '#common/users/liveCursor/liveCursorConstants.ts';
import { configureLiveCollaborationStore } from '../configureLiveCollaborationStore.ts';
import {
  liveCollaborationSocketDisconnect,
  liveCollaborationSocketUpdateChannel,
} from '../liveCollaborationActions.ts';
import { liveCollaborationStore } from '../liveCollaborationStore.ts';
import { CanvasLiveCursors } from './CanvasLiveCursors.tsx';
import { LiveCursorDisplay } from './LiveCursorDisplay.tsx';
import { liveCursorSelector } from './liveCursorSelector.ts';
import { trackLiveCursor } from './trackLiveCursor.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function track() {
  const node = document.createElement('div');
  const sent: LiveCursor[] = [];
  const stop = trackLiveCursor({
    eventListenerNode: node,
    cursorType: 'pen',
    toBoardPoint: (point) => point,
    send: (fields) => sent.push(fields),
  });
  sent.length = 0;

  function fire(type: string, thenWait: number, clientX = 0) {
    node.dispatchEvent(new MouseEvent(type, { clientX }));
    vi.advanceTimersByTime(thenWait);
  }
  return { sent, stop, fire };
}

it('sends the first move at once, then one in 120 ms, and a last one with the final place', () => {
  const { sent, fire } = track();
  for (let x = 1; x <= 30; x++) fire('pointermove', 10, x);
  vi.runAllTimers();

  expect(sent.map(({ x }) => x)).toEqual([1, 12, 24, 30]);
});

it('hides and shows the cursor only when the pointer stays away or stays in', () => {
  const { sent, fire } = track();
  fire('pointerleave', 29);
  fire('pointerenter', 500);
  expect(sent).toEqual([]);

  fire('pointerleave', 30);
  fire('pointerenter', 159);
  fire('pointerleave', 500);
  fire('dragenter', 160);
  expect(sent.map(({ status }) => status)).toEqual(['HIDE', 'SHOW']);
});

it('sends nothing after its end', () => {
  const { sent, stop, fire } = track();
  for (const type of ['pointermove', 'pointermove', 'pointerleave']) fire(type, 1);
  stop();
  fire('pointermove', 500);

  expect(sent).toHaveLength(1);
});

it.each([
  ['who may give feedback is shown', PERMISSION_VALUES.READ_AND_FEEDBACK, true],
  ['who may only read is not', PERMISSION_VALUES.READ_ONLY, false],
])('the pointer of a user %s', (_name, permission, isShown) => {
  const send = vi.spyOn(liveCollaborationStore, 'dispatch');
  const viewport = document.createElement('div');
  renderWithStores(
    <CanvasLiveCursors viewport={viewport} />,
    setCurrentUser({ _id: 'ada' }),
    loadTestElements({ id: 'board', elementType: 'BOARD', location: undefined, acl: { ada: permission } }),
    currentBoardIdSet({ boardId: 'board' }),
  );
  viewport.dispatchEvent(new MouseEvent('pointermove'));
  expect(send.mock.calls.length > 0).toBe(isShown);
  send.mockRestore();
});

const fromBob = (fields: LiveCursor) => ({ ...updateCursor({ userId: 'bob', ...fields }), remote: true });

it.each([
  ['a note', null, true],
  ['a drawing that he edits', 'ring', false],
])('marks the cursor of one who has selected %s: %s', (_name, editedDrawingId, isMarked) => {
  liveCollaborationStore.dispatch(fromBob({ x: 1, y: 2 }));
  liveCollaborationStore.dispatch({ ...setLiveDrawingPaths([], editedDrawingId), userId: 'bob', remote: true });
  const selection = { ...selectElements({ ids: ['ring'] }), user: { _id: 'bob' }, remote: true };
  const { container } = renderWithStores(<LiveCursorDisplay translation={{ x: 0, y: 0 }} />, selection);

  expect(container.querySelector('.LiveCursor')?.classList.contains('selecting')).toBe(isMarked);
  liveCollaborationStore.dispatch(liveCollaborationSocketDisconnect());
});

it('takes the pointer of somebody who rests off the board after half a minute, until it moves again', () => {
  const { container } = renderWithStores(<LiveCursorDisplay translation={{ x: 0, y: 0 }} />);
  const isAway = () => container.querySelector('.LiveCursor')?.classList.contains('away');
  const move = (x: number) => act(() => void liveCollaborationStore.dispatch(fromBob({ x, y: 2 })));
  const wait = (time: number) => act(() => void vi.advanceTimersByTime(time));
  const seen = [];
  for (const x of [1, 2]) {
    move(x);
    wait(29_000);
    seen.push(isAway());
  }
  wait(1000);
  seen.push(isAway());
  move(1);
  seen.push(isAway());
  expect(seen).toEqual([false, false, true, false]);
  act(() => void liveCollaborationStore.dispatch(liveCollaborationSocketDisconnect()));
});

it.each([
  [
    'keeps the place when the status changes',
    fromBob({ status: 'HIDE' }),
    [{ x: 1, y: 2, status: 'HIDE', userId: 'bob' }],
  ],
  ['ignores its own messages', updateCursor({ userId: 'bob', x: 5 }), [{ x: 1, y: 2, userId: 'bob' }]],
  ['draws no cursor without a place', fromBob({ x: 0 }), []],
  ['removes the cursor of one who left', removeCursor({ userId: 'bob' }), []],
  ['empties on another board', liveCollaborationSocketUpdateChannel('other'), []],
  ['empties with the connection', liveCollaborationSocketDisconnect(), []],
])('the store %s', (_name, action, cursors) => {
  const store = configureLiveCollaborationStore();
  store.dispatch(fromBob({ x: 1, y: 2 }));
  store.dispatch(action);

  expect(liveCursorSelector(store.getState())).toEqual(cursors);
});
