import { act } from '@testing-library/react';
import { type ReactNode, useRef } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ImQVElement, QVElement } from '#common/elements/elementModel.ts';
import { withLocation } from '#common/elements/elementRecord.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildElementRecord, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { NO_ZOOM } from '../../canvas/zoom/zoomConstants.ts';
import { zoomState } from '../../canvas/zoom/zoomStateSingleton.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { fakeResizeObserver } from '../../testing/fakeObservers.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import type { MeasurementsStore } from './configureMeasurementsStore.ts';
import { forceElementsMeasurements } from './forceMeasurementsActions.ts';
import { measureElementNode } from './measureElementNode.ts';
import { measurementsRegistry } from './measurementsRegistry.ts';
import {
  EMPTY_RECTANGLE,
  getCanvasElementMeasurementsBoundingRect,
  getMeasurementsMap,
} from './measurementsSelector.ts';
import { useMeasureElement } from './useMeasureElement.ts';

function place(node: Element | null, x: number, y: number, width: number, height: number) {
  if (node) node.getBoundingClientRect = () => new DOMRect(x, y, width, height);
}

beforeEach(() => {
  vi.useFakeTimers();
  fakeResizeObserver.install();
});

afterEach(() => {
  measurementsRegistry.removeCanvasViewport();
  vi.useRealTimers();
});

describe('one measurement', () => {
  function measure(fields: Partial<QVElement>, { html = '', zoom = NO_ZOOM } = {}) {
    const node = document.createElement('div');
    node.innerHTML = html;
    place(node, 300, 140, 200, 100);
    place(node.querySelector('.icon-container'), 340, 140, 120, 60);
    place(node.querySelector('.title-container'), 300, 200, 200, 40);
    const strip = node.querySelector('.FeatureSuggestions');
    if (strip) Object.defineProperty(strip, 'clientHeight', { value: 30 });
    return measureElementNode({ id: 'a', element: buildElementRecord(fields), node, gridSize: 10, zoom });
  }

  const zoom = { scale: 2, translation: { x: 100, y: 40 } };

  it('takes out the place of the canvas, its scrolling and its zoom', () => {
    const viewport = document.createElement('div');
    place(viewport, 60, 90, 800, 600);
    Object.assign(viewport, { scrollLeft: 260, scrollTop: 90 });
    measurementsRegistry.registerCanvasViewport(viewport);

    expect(measure({}, { zoom })).toMatchObject({
      left: 200,
      top: 50,
      right: 300,
      height: 50,
      originOffset: { x: 50, y: 25 },
    });
  });

  it('takes the zoom out of the title of an icon too, and aims at the icon', () => {
    const html = '<div class="icon-container"></div><div class="title-container"></div>';
    const { rects, originOffset } = measure({ elementType: ElementType.BOARD_TYPE }, { html, zoom });

    expect(rects[1]).toMatchObject({ left: 100, top: 80, width: 100, height: 20 });
    expect(originOffset).toEqual({ x: 50, y: 15 });
  });

  it('puts the box of a comment pin above its place', () => {
    const pin = measure({ elementType: ElementType.COMMENT_THREAD_TYPE, content: { collapsed: true } });
    expect(pin).toMatchObject({ rects: [{ left: 200, top: 40, bottom: 140 }], originOffset: { x: 0, y: -50 } });
  });

  it.each([
    [NO_ZOOM, 72],
    [zoom, 22],
  ])('leaves out a strip of suggestions at %j', (zoom, height) => {
    expect(measure({}, { html: '<div class="FeatureSuggestions"></div>', zoom }).height).toBe(height);
  });
});

describe('measured views', () => {
  type BoxProps = { id: string; element?: ImQVElement; boardSection?: 'INBOX'; children?: ReactNode };
  const note = buildElementRecord();

  function Box({ id, element = note, boardSection, children }: BoxProps) {
    const nodeRef = useRef<HTMLDivElement>(null);
    useMeasureElement(nodeRef, { elementId: id, element, gridSize: 10, boardSection });
    return (
      <div ref={nodeRef} className="Element" data-element-id={id}>
        {children}
      </div>
    );
  }

  const nodeOf = (id: string) => document.querySelector(`[data-element-id="${id}"]`) as Element;
  const entriesOf = (store: MeasurementsStore) => getMeasurementsMap(store.getState()).toJS();

  function nextFrame() {
    fakeResizeObserver.reportFreshNodes();
    act(() => void vi.runAllTimers());
  }

  it('tell the store of all their boxes at once, and only the canvas counts for its bounds', () => {
    const { measurementsStore: store } = renderWithStores([
      <Box key="a" id="a" />,
      <Box key="b" id="b" boardSection="INBOX" />,
    ]);
    const subscriber = vi.fn();
    store.subscribe(subscriber);
    expect(getCanvasElementMeasurementsBoundingRect(store.getState())).toBe(EMPTY_RECTANGLE);

    place(nodeOf('a'), 10, 20, 100, 50);
    place(nodeOf('b'), 900, 0, 100, 50);
    nextFrame();

    expect(subscriber).toHaveBeenCalledOnce();
    expect(getCanvasElementMeasurementsBoundingRect(store.getState())).toMatchObject({
      x: 10,
      y: 20,
      width: 100,
      height: 50,
    });
  });

  it('follow a move, and so do the elements inside', () => {
    const column = (element: ImQVElement) => (
      <Box id="column" element={element}>
        <Box id="card" />
      </Box>
    );
    const { measurementsStore, rerender } = renderWithStores(column(note));
    nextFrame();

    place(nodeOf('card'), 510, 40, 100, 50);
    rerender(column(withLocation(note, onCanvas('board', 50, 0))));
    nextFrame();

    expect(entriesOf(measurementsStore)).toMatchObject({ card: { left: 510 } });
  });

  it('wait for the end of a zoom gesture', () => {
    zoomState.setIsZooming(true);
    const { measurementsStore } = renderWithStores(<Box id="a" />);
    nextFrame();
    expect(entriesOf(measurementsStore)).toEqual({});

    zoomState.setIsZooming(false);
    nextFrame();
    expect(entriesOf(measurementsStore)).toHaveProperty('a');
  });

  it('leave nothing behind when the last view goes, even one that never measured', () => {
    const { measurementsStore, rerender } = renderWithStores([<Box key="first" id="a" />]);
    nextFrame();
    rerender([<Box key="first" id="a" />, <Box key="second" id="a" />]);
    rerender([<Box key="second" id="a" />]);
    vi.runAllTimers();
    expect(entriesOf(measurementsStore)).toHaveProperty('a');

    rerender(null);
    vi.runAllTimers();
    expect(entriesOf(measurementsStore)).toEqual({});
  });

  it('can be measured on demand, which an older waiting measurement does not undo', () => {
    const { store, measurementsStore } = renderWithStores(
      <Box id="a" boardSection="INBOX" />,
      loadTestElements({ id: 'a' }),
    );
    place(nodeOf('a'), 0, 0, 100, 50);
    fakeResizeObserver.reportFreshNodes();

    place(nodeOf('a'), 0, 0, 100, 80);
    store.dispatch(forceElementsMeasurements(['a', 'not-drawn']));
    const forced = entriesOf(measurementsStore);
    vi.runAllTimers();

    expect(forced).toEqual({ a: expect.objectContaining({ height: 80, workspaceSection: 'INBOX' }) });
    expect(entriesOf(measurementsStore)).toEqual(forced);
  });
});
