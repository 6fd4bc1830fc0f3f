import { afterEach, expect, it, vi } from 'vitest';
import { strokeThrough } from '#common/drawings/testing/strokeBuilder.ts';
import { createPathStore } from '../drawingEditor/pathStore.ts';
import { broadcastPaths } from './broadcastPaths.ts';
import { type LiveDrawingAction, setLiveDrawingPaths, updateLiveDrawingPath } from './liveDrawingActions.ts';
import { type LiveDrawingState, liveDrawingReducer } from './liveDrawingReducer.ts';

const PEN = { strokeSize: 8, strokeColor: null, enableDrawingInkEffect: false, canvasScale: 1 };

afterEach(() => vi.useRealTimers());

function watchDrawing() {
  vi.useFakeTimers();
  const store = createPathStore([]);
  let state: LiveDrawingState | undefined;
  const send = vi.fn((action) => {
    state = liveDrawingReducer(state, { ...action, remote: true, userId: 'ann' });
  });
  const stop = broadcastPaths({ store, editedDrawingId: 'ring', gridSize: 10 }, send);

  store.beginPath([0, 0, 0], PEN, 1);
  for (let x = 1; x <= 60; x++) {
    vi.advanceTimersByTime(16);
    store.appendPoints([[x, 5, 0]], null);
  }
  return { store, stop, send, getSeen: () => state?.get('ann') };
}

it('shows a stroke as it grows, a few times a second, and whole once it ends', () => {
  const { store, send, getSeen } = watchDrawing();
  expect(send.mock.calls.length).toBeLessThanOrEqual(10);
  expect(getSeen()?.paths[0].points.length).toBeGreaterThan(50);

  store.endPath();
  vi.runAllTimers();
  expect(getSeen()?.paths.map(({ points }) => points.at(-1))).toEqual([[6, 0.5, 0]]);
});

it.each([
  ['is given up', ({ store }) => store.cancelPath(), 'ring'],
  ['goes with its editor', ({ stop }) => stop(), null],
] satisfies [string, (drawing: ReturnType<typeof watchDrawing>) => void, unknown][])(
  'leaves nothing of a stroke that %s',
  (_name, end, editedDrawingId) => {
    const drawing = watchDrawing();
    end(drawing);
    vi.runAllTimers();
    expect(drawing.getSeen()).toEqual({ paths: [], editedDrawingId });
  },
);

it.each([
  ['cannot be drawn', { points: 'many' as never }],
  ['would hide the board', { size: 100_000 }],
  ['would hide the board by its pressure', { thinning: -100_000, hasPressure: true }],
])('shows no stroke that %s', (_name, fields) => {
  const path = { ...strokeThrough('a', [1, 1]), ...fields };
  const show = (action: LiveDrawingAction) =>
    liveDrawingReducer(undefined, { ...action, remote: true, userId: 'ann' }).get('ann')?.paths ?? [];
  expect([show(updateLiveDrawingPath(path)), show(setLiveDrawingPaths([path], null))]).toEqual([[], []]);
});
