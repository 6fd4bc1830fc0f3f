import { useEffect, useLayoutEffect, useMemo } from 'react';
import { equals } from '#common/maths/geometry/point.ts';
import { shallowEqual } from '#common/utils/equality.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { getIsTouchSelector } from '../../platform/platformSelector.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { CanvasNodes } from '../canvasNodes.ts';
import { isScaledSelector } from '../store/canvasScaleSelector.ts';
import { canvasZoomTargetScaleSelector, getCanvasZoom } from '../store/canvasZoomSelector.ts';
import { listenForGestureZoom } from './gestureZoom.ts';
import { listenForTouchZoom } from './touchZoom.ts';
import { listenForWheelZoom } from './wheelZoom.ts';
import { createZoomController, type ZoomController } from './zoomController.ts';
import { zoomControllerSingleton } from './zoomControllerSingleton.ts';
import { renderTransformationMatrixCSS } from './zoomTransformationRenderUtils.ts';

function followStore(store: AppStore, controller: ZoomController) {
  const boardId = getCurrentBoardId(store.getState());
  let origin = getCurrentBoardCanvasOrigin(store.getState());

  return store.subscribe(() => {
    if (getCurrentBoardId(store.getState()) !== boardId) return controller.dispose();
    const previous = origin;
    origin = getCurrentBoardCanvasOrigin(store.getState());
    // A gesture ends when the origin moves: the scroll that makes up for that reckons with the committed zoom.
    if (!equals(origin, previous)) controller.finish();
  });
}

/**
 * Follows a window that gets larger, in which a zoomed-out board may fall below its smallest scale. Nothing moves when the
 * inbox is closed beside it.
 */
function followViewportSize(store: AppStore, controller: ZoomController) {
  let previousSize = controller.getSize();
  let wasInboxOpen = getIsInboxOpen(store.getState());
  const onCanvasViewportResize = () => {
    if (shallowEqual(previousSize, controller.getSize())) return;
    previousSize = controller.getSize();
    const isInboxOpen = getIsInboxOpen(store.getState());
    if (isInboxOpen !== wasInboxOpen) {
      wasInboxOpen = isInboxOpen;
      return;
    }
    const minScale = controller.getMinScale();
    if (controller.getTargetScale() < minScale && !isScaledSelector(store.getState()))
      controller.glideToScale(minScale);
  };
  const resizeObserver = new ResizeObserver(onCanvasViewportResize);
  resizeObserver.observe(controller.viewport);
  return () => resizeObserver.disconnect();
}

/** Answers the function that ends all zooming. */
function startZooming(store: AppStore, controller: ZoomController) {
  const listeners = new AbortController();
  const { signal } = listeners;
  listenForWheelZoom(controller, signal);
  if (getIsTouchSelector(store.getState())) {
    listenForTouchZoom(controller, () => store.dispatch(finishCurrentEditing()), signal);
  } else {
    listenForGestureZoom(controller, signal);
  }
  // A press commits the zoom first: whatever it starts, a drag or a marquee, works from the committed one.
  controller.viewport.addEventListener('pointerdown', controller.finish, { capture: true, signal });
  const stops = [followStore(store, controller), followViewportSize(store, controller)];
  zoomControllerSingleton.current = controller;

  return () => {
    zoomControllerSingleton.current = undefined;
    listeners.abort();
    for (const stop of stops) stop();
    controller.dispose();
  };
}

/** Owns the transform of the canvas document. It lives as long as one board is shown. */
export function ZoomCanvas({ nodes }: { nodes: CanvasNodes }) {
  const store = useAppStore();
  const controller = useMemo(() => createZoomController(store, nodes), [store, nodes]);
  const committedZoom = useAppSelector(getCanvasZoom);
  const zoomTargetScale = useAppSelector(canvasZoomTargetScaleSelector);

  useLayoutEffect(() => startZooming(store, controller), [store, controller]);

  // The page gets the live zoom and not the committed one, since a new gesture may have begun before this render.
  useLayoutEffect(
    () => renderTransformationMatrixCSS(nodes.canvasDocument, controller.getZoom()),
    [nodes, controller, committedZoom],
  );

  // Only the committed zoom: a new value has every element styled anew.
  useLayoutEffect(
    () => nodes.canvasDocument.style.setProperty('--shrunk-to', String(Math.min(committedZoom.scale, 1))),
    [nodes, committedZoom.scale],
  );

  useEffect(() => {
    // The request is read anew: the first render may still have seen that of the board before.
    if (zoomTargetScale && zoomTargetScale === canvasZoomTargetScaleSelector(store.getState())) {
      controller.glideToScale(zoomTargetScale);
    }
  }, [store, controller, zoomTargetScale]);

  return null;
}
