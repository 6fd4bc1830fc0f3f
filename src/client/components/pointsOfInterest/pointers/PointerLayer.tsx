import { maxBy } from 'es-toolkit';
import { useEffect, useMemo, useState } from 'react';
import { createPortal } from 'react-dom';
import { getCanvasElementBoxes } from '#client/canvas/layout/elementBoxes.ts';
import { getCanvasZoom } from '#client/canvas/store/canvasZoomSelector.ts';
import { scrollToFocusedElements } from '#client/element/elementFilter/scrollToFocusedElements.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { animateScrollIntoView } from '#client/utils/animation/animateScrollIntoView.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getDomElementId } from '#client/utils/dom/domUtil.ts';
import { clientRectToScrollContentRect } from '#client/utils/dom/scroll.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import type { Rect } from '#common/maths/geometry/geometryTypes.ts';
import { getDistance } from '#common/maths/geometry/point.ts';
import { containsRect, isOverlapping } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { type PointOfInterest, PoiType } from '../pointsOfInterest.ts';
import { getPointsOfInterest } from '../poiSelector.ts';
import { groupClosePointers } from './groupClosePointers.ts';
import { Pointer } from './Pointer.tsx';
import { getPointers } from './pointersSelector.ts';
import type { Pointer as PointerRecord } from './pointerTypes.ts';
import { getTargetCenter } from './utils/pointerOverflowUtils.ts';
import './PointerLayer.scss';

/** In grid units: the room that pointers leave at the bottom for the toast of a search. */
const TOAST_HEIGHT = 7.2;
const SCROLL_MARGINS = { top: 120, right: 120, bottom: 120, left: 120 };

function measure(viewport: HTMLElement) {
  const { scrollLeft: x, scrollTop: y, clientWidth: width, clientHeight } = viewport;
  // On a phone, the toolbar covers the end of the view.
  const height = clientHeight - (Number.parseFloat(getComputedStyle(viewport).scrollPaddingBottom) || 0);
  const view: Rect = { x, y, width, height, left: x, top: y, right: x + width, bottom: y + height };
  return { view, offset: { left: viewport.offsetLeft, top: viewport.offsetTop } };
}

/** Measures anew once what has changed with the pointers, such as the marks of a search, is drawn. */
function useView(viewport: HTMLElement, pointers: readonly PointerRecord[]) {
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
  }, [viewport, pointers]);
  return measured;
}

/** Where a drawn element stands; in a long one that is partly in view, where the marks of a search do. */
function toDrawnPlaces(pointer: PointerRecord, viewport: HTMLElement, view: Rect): PointerRecord[] {
  const node = document.getElementById(getDomElementId(pointer.elementId ?? ''));
  // The node of a line has no size.
  if (!node?.offsetWidth) return [pointer];
  const measureNode = (each: Element) => clientRectToScrollContentRect(viewport, each.getBoundingClientRect());
  const targetRect = measureNode(node);
  const drawn = { ...pointer, targetRect };
  if (!isOverlapping(view, targetRect) || containsRect(view, targetRect)) return [drawn];

  // An element's own marks come before those of what lies in it. A part that scrolls by itself may hide some.
  const marks = [...node.querySelectorAll('.SearchHighlightSpan')].slice(0, pointer.data.count).map(measureNode);
  const shown = marks.filter((mark) => containsRect(targetRect, mark));
  if (shown.length === 0) return [drawn];
  return shown.map((mark, index) => ({ ...drawn, id: `${pointer.id}-${index}`, data: { count: 1 }, targetRect: mark }));
}

/** A group may be larger than the view, so the way leads to the nearest of its members. */
function getNearestMember(pointers: readonly PointerRecord[], groupRect: Rect, view: Rect) {
  const center = getTargetCenter({ targetRect: view });
  const members = pointers.filter(({ targetRect }) => containsRect(groupRect, targetRect));
  return maxBy(members, (member) => -getDistance(getTargetCenter(member), center));
}

type PointerLayerProps = { viewport: HTMLElement; poiType: PoiType };

function PointerList({ viewport, poiType, points }: PointerLayerProps & { points: readonly PointOfInterest[] }) {
  const store = useAppStore();
  const boxes = useAppSelector(getCanvasElementBoxes);
  const zoom = useAppSelector(getCanvasZoom);
  const gridSize = useAppSelector(getGridSize);
  // The dependencies are what moves a target; a scroll does not.
  const holders = useMemo(() => getPointers(store.getState(), points), [store, points, boxes, zoom, gridSize]);
  const { view, offset } = useView(viewport, holders);
  const pointers = holders.flatMap((pointer) => toDrawnPlaces(pointer, viewport, view));
  const isSearch = poiType === PoiType.search;

  function follow(groupRect: Rect) {
    const { id = '', targetRect = groupRect } = getNearestMember(pointers, groupRect, view) ?? {};
    const isOnCanvas = isElementOnCanvas(getElements(store.getState()).get(id));
    animateScrollIntoView({
      scrollableParent: viewport,
      targetRect,
      margins: SCROLL_MARGINS,
      // A column may be longer than the view.
      onAnimationEnd: isOnCanvas ? undefined : () => void scrollToFocusedElements(store.getState(), [id]),
    });
  }

  // The layer stands beside the viewport: inside, it would scroll away.
  return createPortal(
    <div className={classNames('PointerLayer', { activity: !isSearch })} style={offset}>
      {groupClosePointers({ pointers, layerRect: view }).map((pointer) => (
        <Pointer
          key={pointer.id}
          pointer={pointer}
          layerRect={isSearch ? { ...view, bottom: view.bottom - TOAST_HEIGHT * gridSize } : view}
          origin={view}
          gridSize={gridSize}
          onFollow={follow}
        />
      ))}
    </div>,
    viewport.parentElement ?? document.body,
  );
}

/** Pointers at the canvas's edges to what lies out of view. Without points it does not follow the scrolling. */
export function PointerLayer(props: PointerLayerProps) {
  const points = useAppSelector((state) => getPointsOfInterest(state, props.poiType));
  return points.length > 0 && <PointerList {...props} points={points} />;
}
