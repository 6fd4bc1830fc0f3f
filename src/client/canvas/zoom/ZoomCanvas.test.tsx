import { act, fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { canvasZoomScaleSelector } from '../store/canvasSelector.ts';
import { ZoomCanvas } from './ZoomCanvas.tsx';
import { zoomState } from './zoomStateSingleton.ts';

const FRAME_MS = 16;
const wait = (time: number) => act(() => void vi.advanceTimersByTime(time));

function renderCanvas() {
  fakeResizeObserver.install();
  const createNode = () => Object.assign(document.createElement('div'), { scrollTo() {} });
  const nodes = { viewport: createNode(), scrollArea: createNode(), canvasDocument: createNode() };
  const view = renderWithStores(<ZoomCanvas nodes={nodes} />);
  const onAction = vi.fn();
  view.store.subscribe(onAction);

  const turnWheel = (deltas: number[], ctrlKey = true) => {
    for (const deltaY of deltas) {
      fireEvent.wheel(nodes.viewport, { deltaY, ctrlKey });
      wait(FRAME_MS);
    }
  };
  return { ...view, ...nodes, onAction, turnWheel, getScale: () => canvasZoomScaleSelector(view.store.getState()) };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('shows a gesture at once, and tells the store once, at its end', () => {
  const { turnWheel, canvasDocument, onAction, getScale } = renderCanvas();
  turnWheel([-40, -40, -40]);
  expect(canvasDocument.style.transform).toMatch(/^matrix3d\(1\.33/);
  expect(onAction).not.toHaveBeenCalled();

  wait(1000);
  expect(onAction).toHaveBeenCalledOnce();
  expect(getScale()).toBeCloseTo(1.331);
});

it('takes back a slip of the fingers', () => {
  const { turnWheel, getScale } = renderCanvas();
  turnWheel([-2]);
  wait(1000);
  expect(getScale()).toBe(1);
});

it('does not turn the momentum of a scroll into a zoom', () => {
  const { turnWheel, getScale } = renderCanvas();
  turnWheel([-40]);
  wait(1000);
  turnWheel([-3, -3, -3], false);
  turnWheel([-3, -3, -2, -2]);
  wait(1000);
  expect(getScale()).toBeCloseTo(1.1);
});

it('leaves nothing behind when the canvas goes in the middle of a gesture', () => {
  const { turnWheel, unmount, onAction } = renderCanvas();
  const isLeftToBrowser = () => fireEvent.wheel(window, { deltaY: 1, ctrlKey: true });
  turnWheel([-400]);
  expect(isLeftToBrowser()).toBe(false);

  unmount();
  wait(1000);
  expect(onAction).not.toHaveBeenCalled();
  expect(zoomState.getIsZooming()).toBe(false);
  expect(isLeftToBrowser()).toBe(true);
});
