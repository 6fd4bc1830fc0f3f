import { act, fireEvent } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { updatePlatformDetails } from '../../platform/platformActions.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { canvasZoomScaleSelector } from '../store/canvasZoomSelector.ts';
import { ZoomCanvas } from './ZoomCanvas.tsx';
import { zoomState } from './zoomStateSingleton.ts';

const FRAME_MS = 16;
const wait = (time: number) => act(() => void vi.advanceTimersByTime(time));

function renderCanvas({ isTouch = false } = {}) {
  fakeResizeObserver.install();
  const createNode = () => Object.assign(document.createElement('div'), { scrollTo() {} });
  const nodes = { viewport: createNode(), scrollArea: createNode(), canvasDocument: createNode() };
  const device = updatePlatformDetails({ features: { ...platformSingleton.features, isTouch } });
  const view = renderWithStores(<ZoomCanvas nodes={nodes} />, device);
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
  turnWheel([-20, -20, -20]);
  expect(canvasDocument.style.transform).toMatch(/^matrix3d\(1\.157/);
  expect(onAction).not.toHaveBeenCalled();

  wait(1000);
  expect(onAction).toHaveBeenCalledOnce();
  expect(getScale()).toBeCloseTo(1.158);
});

it('spreads a notch of the wheel over a few frames', () => {
  const { turnWheel, canvasDocument } = renderCanvas();
  const readScale = () => Number.parseFloat(canvasDocument.style.transform.slice('matrix3d('.length));
  turnWheel([-100]);
  const scales = [readScale()];
  for (let frame = 0; frame < 4; frame++) {
    wait(FRAME_MS);
    scales.push(readScale());
  }
  for (const [index, scale] of scales.entries()) expect(scale / (scales[index - 1] ?? 1)).toBeLessThan(1.09);
  expect(scales.at(-1)).toBe(1.25);
});

it('takes back a slip of the fingers', () => {
  const { turnWheel, getScale } = renderCanvas();
  turnWheel([-2]);
  wait(1000);
  expect(getScale()).toBe(1);
});

it('follows a pinch in Safari, which stays on its side of full size', () => {
  const { viewport, getScale } = renderCanvas();
  const gesture = (target: EventTarget, type: string, scale: number) =>
    fireEvent(target as Element, Object.assign(new MouseEvent(type, { cancelable: true }), { scale }));
  const pinch = (...scales: number[]) => {
    gesture(viewport, 'gesturestart', 1);
    for (const scale of scales) gesture(viewport, 'gesturechange', scale);
    wait(1000);
    return getScale();
  };
  expect(pinch(1.005)).toBe(1);
  expect(pinch(0.996, 1.2, 1.5)).toBe(1.5);
  expect(pinch(1.2, 1.4)).toBeCloseTo(2.1);
  expect(pinch(0.8, 0.3)).toBe(1);
  expect(gesture(window, 'gesturechange', 1.1)).toBe(false);
});

it('follows a pinch on a tablet, but not the hand that rests beside a pen', () => {
  const { viewport, getScale } = renderCanvas({ isTouch: true });
  const touch = (type: 'touchStart' | 'touchMove', span: number) => {
    const touches = [0, span].map((clientX) => ({ clientX, clientY: 0 }));
    fireEvent[type](viewport, { touches, changedTouches: touches });
  };
  const pinch = (betweenMoves = () => {}) => {
    touch('touchStart', 100);
    betweenMoves();
    for (const span of [120, 180]) touch('touchMove', span);
    wait(1000);
    return getScale();
  };
  const pen = { pointerType: 'pen' };
  expect(pinch(() => fireEvent.pointerDown(document, pen))).toBe(1);
  expect(pinch(() => fireEvent.pointerUp(document, pen))).toBe(1);
  expect(pinch()).toBe(1.5);

  fireEvent.pointerDown(document, pen);
  fireEvent.dragStart(document);
  expect(pinch()).toBe(2.25);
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
