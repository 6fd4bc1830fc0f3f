import { useEffect, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getCanvasElementBoxes } from '../../../canvas/layout/elementBoxes.ts';
import { getCanvasZoom } from '../../../canvas/store/canvasSelector.ts';
import { getElementFilterData } from '../../../element/elementFilter/elementFilterSelector.ts';
import { useAppSelector, useAppStore } from '../../../store/storeHooks.ts';
import { animateScrollIntoView } from '../../../utils/animation/animateScrollIntoView.ts';
import { getGridSize } from '../../../utils/grid/gridSizeSelector.ts';
import { placePointers } from './pointerGeometry.ts';
import { getSearchTargets } from './pointerTargetsSelector.ts';
import './PointerLayer.scss';

/** In grid units. */
const INSET = 3.2;
const SCROLL_MARGINS = { top: 120, right: 120, bottom: 120, left: 120 };

function measure(viewport: HTMLElement) {
  const { scrollLeft: x, scrollTop: y, clientWidth: width, clientHeight: height } = viewport;
  const view: Rect = { x, y, width, height, left: x, top: y, right: x + width, bottom: y + height };
  return { view, offset: { left: viewport.offsetLeft, top: viewport.offsetTop } };
}

function useView(viewport: HTMLElement) {
  const [measured, setMeasured] = useState(() => measure(viewport));
  useEffect(() => {
    const update = () => setMeasured(measure(viewport));
    const observer = new ResizeObserver(update);
    observer.observe(viewport);
    viewport.addEventListener('scroll', update, { passive: true });
    return () => {
      observer.disconnect();
      viewport.removeEventListener('scroll', update);
    };
  }, [viewport]);
  return measured;
}

/** Pointers at the canvas's edges to the search matches that lie out of view. */
export function PointerLayer({ viewport }: { viewport: HTMLElement }) {
  const store = useAppStore();
  const filterData = useAppSelector(getElementFilterData);
  const boxes = useAppSelector(getCanvasElementBoxes);
  const zoom = useAppSelector(getCanvasZoom);
  const gridSize = useAppSelector(getGridSize);
  const { view, offset } = useView(viewport);
  // Listed is what moves a target; a scroll does not.
  const targets = useMemo(() => getSearchTargets(store.getState()), [store, filterData, boxes, zoom, gridSize]);

  const scrollTo = (targetRect: Rect) =>
    animateScrollIntoView({ scrollableParent: viewport, targetRect, margins: SCROLL_MARGINS });

  // Beside the viewport: inside it the layer would scroll away.
  return createPortal(
    <div className="PointerLayer" style={offset}>
      {placePointers(targets, view, INSET * gridSize).map(({ id, count, position, angle, nearestRect }) => (
        <button
          key={id}
          type="button"
          className="Pointer"
          aria-label={`${count} ${count === 1 ? 'match' : 'matches'} out of view`}
          style={{ left: position.x - view.left, top: position.y - view.top }}
          onClick={() => scrollTo(nearestRect)}
        >
          <span className="PointerArrow" style={{ rotate: `${angle}rad` }} />
          {count}
        </button>
      ))}
    </div>,
    viewport.parentElement ?? document.body,
  );
}
