import { useEffect, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getCanvasElementBoxes } from '../../../canvas/layout/elementBoxes.ts';
import { getCanvasZoom } from '../../../canvas/store/canvasSelector.ts';
import { useAppSelector, useAppStore } from '../../../store/storeHooks.ts';
import { animateScrollIntoView } from '../../../utils/animation/animateScrollIntoView.ts';
import { classNames } from '../../../utils/classNames.ts';
import { getGridSize } from '../../../utils/grid/gridSizeSelector.ts';
import type { PointOfInterest, PoiType } from '../pointsOfInterest.ts';
import { getPointsOfInterest } from '../poiSelector.ts';
import { placePointers } from './pointerGeometry.ts';
import { getPointerTargets } from './pointerTargetsSelector.ts';
import './PointerLayer.scss';

/** In grid units. */
const INSET = 3.2;
/** During a search its toast stands at the bottom. */
const BOTTOM_INSETS = { SEARCH: 10.4, ACTIVITY: INSET };
const SCROLL_MARGINS = { top: 120, right: 120, bottom: 120, left: 120 };
const NOUNS = { SEARCH: ['match', 'matches'], ACTIVITY: ['change', 'changes'] } as const;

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

type PointerLayerProps = { viewport: HTMLElement; poiType: PoiType };

function Pointers({ viewport, poiType, points }: PointerLayerProps & { points: readonly PointOfInterest[] }) {
  const store = useAppStore();
  const boxes = useAppSelector(getCanvasElementBoxes);
  const zoom = useAppSelector(getCanvasZoom);
  const gridSize = useAppSelector(getGridSize);
  const { view, offset } = useView(viewport);
  // Listed is what moves a target; a scroll does not.
  const targets = useMemo(() => getPointerTargets(store.getState(), points), [store, points, boxes, zoom, gridSize]);

  const pointers = placePointers(targets, view, INSET * gridSize, BOTTOM_INSETS[poiType] * gridSize);
  const scrollTo = (targetRect: Rect) =>
    animateScrollIntoView({ scrollableParent: viewport, targetRect, margins: SCROLL_MARGINS });

  // Beside the viewport: inside it the layer would scroll away.
  return createPortal(
    <div className={classNames('PointerLayer', { activity: poiType === 'ACTIVITY' })} style={offset}>
      {pointers.map(({ id, count, position, angle, nearestRect }) => (
        <button
          key={id}
          type="button"
          className="Pointer"
          aria-label={`${count} ${NOUNS[poiType][count === 1 ? 0 : 1]} out of view`}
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

/** Pointers at the canvas's edges to what lies out of view. Without points it does not follow the scrolling. */
export function PointerLayer(props: PointerLayerProps) {
  const points = useAppSelector((state) => getPointsOfInterest(state, props.poiType));
  return points.length > 0 && <Pointers {...props} points={points} />;
}
