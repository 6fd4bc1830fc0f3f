import { clamp, debounce } from 'es-toolkit';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { difference, equals, getPoint, translate } from '#common/maths/geometry/point.ts';
import { lerp } from '#common/maths/lerp.ts';
import { selectMinimumZoomScale } from '../../nativeBridges/crashRecovery/crashRecoveryReducer.ts';
import { prefersReducedMotion } from '../../platform/platformBrowserUtils.ts';
import type { AppStore } from '../../store/createAppStore.ts';
import type { CanvasNodes } from '../canvasNodes.ts';
import { getCanvasZoomContentRectThunk } from '../store/canvasBoundingRectActions.ts';
import { getCanvasSizePojo } from '../store/canvasSizeSelector.ts';
import { getViewportSize } from '../utils/canvasCoordinates.ts';
import { createLiveZoom } from './liveZoom.ts';
import { ZOOM_PROPS, type ZoomMode } from './zoomConstants.ts';
import { calculateExternalScaleEventPosition } from './zoomEventPositionUtils.ts';
import { keepContentInView, mixPictures, type Picture, panPicture, scalePictureAbout } from './zoomPicture.ts';
import { getMinScale } from './zoomScaleUtils.ts';
import { zoomToFitBezierFunc } from './zoomToFitUtils.ts';

const { INTERPOLATION_FACTOR, SCALE_OUT_DELTA_LIMIT, SCALE_IN_DELTA_LIMIT } = ZOOM_PROPS;

/** The relative change of scale that a frame always makes: no trackpad and no finger is to run ahead of the board. */
const DIRECT_CHANGE = 0.08;

/** A wheel has no event for its end, so a gesture ends after this rest. */
const REST_MS = 160;
const GLIDE_MS = 300;
const NO_SHIFT = getPoint(0, 0);

/** Two motions: under the hand, towards a scale about a moving point of the viewport; or by itself, to a picture. */
type Follow = { targetScale: number; transformationPoint: Point; shift: Point };
type Glide = { from: Picture; to: Picture; mode: ZoomMode | null; startTime: number };

/** Eases towards the target: a notch of a mouse wheel asks for a quarter more at once, which would be a jump. */
function getNextScale(current: number, target: number) {
  const eased = lerp(INTERPOLATION_FACTOR, target, current);
  const direct = clamp(target, current * (1 - DIRECT_CHANGE), current * (1 + DIRECT_CHANGE));
  const next = Math.abs(eased - current) > Math.abs(direct - current) ? eased : direct;
  return clamp(next, current * SCALE_OUT_DELTA_LIMIT, current * SCALE_IN_DELTA_LIMIT);
}

export type ZoomController = ReturnType<typeof createZoomController>;

/** Moves the zoom of one board's canvas from frame to frame, and commits it when it comes to rest. */
export function createZoomController(store: AppStore, nodes: CanvasNodes) {
  const { viewport } = nodes;
  const live = createLiveZoom(store, nodes);
  let follow: Follow | undefined;
  let glide: Glide | undefined;
  let rafId: number | undefined;

  const getSize = () => getViewportSize(viewport);
  const getContentRect = () => store.dispatch(getCanvasZoomContentRectThunk(getSize()));

  function getPictureAt(scale: number, transformationPoint: Point, shift = NO_SHIFT) {
    // The picture is enlarged first: only then is there board to be moved in from beyond the edge.
    const scaled = scalePictureAbout(live.getPicture(), scale, difference(shift, transformationPoint), getSize());
    return panPicture(scaled, shift, getCanvasSizePojo(store.getState()), getSize());
  }

  function showAt(scale: number, { transformationPoint, shift }: Follow) {
    const isShown = scale === live.getZoom().scale && equals(shift, NO_SHIFT);
    if (!isShown) live.show(getPictureAt(scale, transformationPoint, shift));
  }

  function stop() {
    if (rafId !== undefined) cancelAnimationFrame(rafId);
    rafId = undefined;
    follow = undefined;
    glide = undefined;
    finishAtRest.cancel();
  }

  /** Goes straight to where the motion would end, and commits. */
  function finish() {
    const mode = glide?.mode ?? null;
    if (glide) live.show(glide.to);
    else if (follow) showAt(follow.targetScale, follow);
    stop();
    live.commitZoom(mode);
  }

  const finishAtRest = debounce(finish, REST_MS);

  function animateScale(target: Follow) {
    const scale = getNextScale(live.getZoom().scale, target.targetScale);
    showAt(scale, target);
    follow = { ...target, shift: NO_SHIFT };
    if (scale !== target.targetScale) requestStep();
    finishAtRest();
  }

  function stepGlide({ from, to, startTime }: Glide) {
    const progress = (performance.now() - startTime) / GLIDE_MS;
    if (progress >= 1) return finish();
    live.show(mixPictures(from, to, zoomToFitBezierFunc(progress)));
    requestStep();
  }

  function requestStep() {
    rafId ??= requestAnimationFrame(() => {
      rafId = undefined;
      if (glide) stepGlide(glide);
      else if (follow) animateScale(follow);
    });
  }

  /** Follows a gesture, which calls it again and again. `shift` is how far its point has moved since the last time. */
  function zoomTowards(
    targetScale: number,
    transformationPoint = calculateExternalScaleEventPosition(viewport, targetScale),
    shift = NO_SHIFT,
  ) {
    glide = undefined;
    follow = { targetScale, transformationPoint, shift: translate(shift, follow?.shift ?? NO_SHIFT) };
    finishAtRest.cancel();
    requestStep();
  }

  function glideTo(to: Picture, mode: ZoomMode | null = null) {
    stop();
    glide = { from: live.getPicture(), to, mode, startTime: performance.now() };
    if (prefersReducedMotion()) finish();
    else requestStep();
  }

  /** Answers a key or a button, about the middle of the view: as many steps back lead to where one was. */
  function glideToScale(scale: number) {
    const { width, height } = getSize();
    const picture = getPictureAt(scale, getPoint(width / 2, height / 2));
    glideTo(scale < 1 ? keepContentInView(picture, getContentRect(), getSize()) : picture);
  }

  return {
    viewport,
    getSize,
    getZoom: live.getZoom,
    getPicture: live.getPicture,
    /** Where the motion under way ends, else the scale as it is. */
    getTargetScale: () => glide?.to.scale ?? follow?.targetScale ?? live.getZoom().scale,
    getMinScale: () => Math.max(getMinScale(getSize(), getContentRect()), selectMinimumZoomScale(store.getState())),
    isZoomingToFit: () => !!glide?.mode,
    zoomTowards,
    glideTo,
    glideToScale,
    finish,
    /** Ends the zoom without writing anything more, to the page or to the store. */
    dispose() {
      stop();
      live.discard();
    },
  };
}
