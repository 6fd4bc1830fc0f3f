import { useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, equals, getPoint, round, scale, translate } from '#common/maths/geometry/point.ts';
import { getCurrentBoardCanvasOrigin } from '../../element/selectors/currentBoardSelector.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGridSize, globalGridSizeSelector } from '../../utils/grid/gridSizeSelector.ts';
import { roundToPixel } from '../../utils/maths/clientPoint.ts';
import { getCanvasReturnState } from '../canvasReturnStateService.ts';
import { setCanvasZoomTransformation } from '../store/canvasActions.ts';
import { makeRoomForScroll } from '../store/canvasSizeActions.ts';
import { canvasZoomModeSelector, getCanvasZoom, isCanvasZoomPlain } from '../store/canvasZoomSelector.ts';
import { getScroll } from '../utils/canvasCoordinates.ts';
import { getContentVisibleScrollPosition } from '../utils/scrollToContentUtils.ts';
import { NO_TRANSLATION } from '../zoom/zoomConstants.ts';

const getClientSize = ({ clientWidth, clientHeight }: HTMLElement) => ({ width: clientWidth, height: clientHeight });

/** Nothing scrolls to before its start. A zoomed canvas moves its document by the rest; a plain one lets it go. */
const absorbOverflow =
  (scroll: Point): AppThunk =>
  (dispatch, getState) => {
    const zoom = getCanvasZoom(getState());
    const mode = canvasZoomModeSelector(getState());
    const overflow = getPoint(Math.max(-scroll.x, 0), Math.max(-scroll.y, 0));
    if (isCanvasZoomPlain(getState()) || equals(overflow, NO_TRANSLATION)) return;
    dispatch(setCanvasZoomTransformation({ ...zoom, mode, translation: translate(overflow, zoom.translation) }));
  };

/** Scrolls in two steps, both before the next paint: the canvas must have grown before the browser lets it. */
function useScrollWithRoom(viewport: HTMLElement) {
  const dispatch = useAppDispatch();
  const [target, setTarget] = useState<Point>();
  const [hasScrolled, setHasScrolled] = useState(false);

  useLayoutEffect(() => {
    if (!target) return;
    viewport.scrollTo(target.x, target.y);
    setHasScrolled(true);
  }, [viewport, target]);

  const scrollTo = useCallback(
    (scroll: Point) => {
      dispatch(makeRoomForScroll(scroll, getClientSize(viewport)));
      setTarget(scroll);
    },
    [dispatch, viewport],
  );

  return { scrollTo, hasScrolled };
}

/** Whoever closes the inbox at the end of the canvas finds all in its place: the wider view would pull the end along. */
function useStillnessBesideInbox(viewport: HTMLElement, scrollTo: (scroll: Point) => void) {
  const isOpen = useAppSelector(getIsInboxOpen);
  const [inbox, setInbox] = useState<{ isOpen: boolean; scrollBefore?: Point }>({ isOpen });
  // The scroll is read while drawing, when the view has its former width.
  if (isOpen !== inbox.isOpen) setInbox({ isOpen, scrollBefore: getScroll(viewport) });

  useLayoutEffect(() => {
    const { scrollBefore } = inbox;
    if (scrollBefore && !equals(scrollBefore, getScroll(viewport))) scrollTo(scrollBefore);
  }, [inbox, viewport, scrollTo]);
}

/**
 * Scrolls to where the user left the board, and from then on keeps the picture still when the origin moves,
 * whoever moves it, and its corner when the grid size changes. Answers whether the first scroll has been made.
 */
export function useCanvasScrollPosition(boardId: string, viewport: HTMLElement) {
  const store = useAppStore();
  const origin = useAppSelector(getCurrentBoardCanvasOrigin);
  const previousOrigin = useRef(origin);
  const gridSize = useAppSelector(globalGridSizeSelector);
  const previousGridSize = useRef(gridSize);
  const { scrollTo, hasScrolled } = useScrollWithRoom(viewport);
  useStillnessBesideInbox(viewport, scrollTo);

  useLayoutEffect(() => {
    scrollTo(getContentVisibleScrollPosition(store.getState(), getCanvasReturnState(boardId), getClientSize(viewport)));
  }, [store, boardId, viewport, scrollTo]);

  useLayoutEffect(() => {
    if (equals(origin, previousOrigin.current)) return;
    const state = store.getState();
    const shift = scale(getGridSize(state) * getCanvasZoom(state).scale, difference(origin, previousOrigin.current));
    const scroll = translate(roundToPixel(shift), getScroll(viewport));
    previousOrigin.current = origin;
    store.dispatch(absorbOverflow(scroll));
    scrollTo(scroll);
  }, [store, origin, viewport, scrollTo]);

  useLayoutEffect(() => {
    const growth = gridSize / previousGridSize.current;
    if (growth === 1) return;
    previousGridSize.current = gridSize;
    const { translation } = getCanvasZoom(store.getState());
    const corner = difference(translation, getScroll(viewport));
    scrollTo(round(translate(translation, scale(growth, corner))));
  }, [store, gridSize, viewport, scrollTo]);

  return hasScrolled;
}
