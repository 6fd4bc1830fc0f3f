import { isCommentPin } from '#common/comments/commentDisplayUtils.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { getElementType, getSection } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point, Rect } from '#common/maths/geometry/geometryTypes.ts';
import type { Zoom } from '../../canvas/zoom/zoomConstants.ts';
import type { WorkspaceSection } from '../../workspace/workspaceConstants.ts';
import { measurementsRegistry } from './measurementsRegistry.ts';
import type { ElementMeasurement } from './measurementsTypes.ts';
import {
  removeFeatureSuggestionsHeightInPlace,
  shiftInPlace,
  unTransformMeasurementsInPlace,
} from './measurementTransforms.ts';

/** How far the strip of suggestions reaches up into its element, in grid units. */
const SUGGESTIONS_OVERLAP = 0.2;

function getClientRect(node: Element): Rect {
  const { x, y, left, top, right, bottom, width, height } = node.getBoundingClientRect();
  return { x, y, left, top, right, bottom, width, height };
}

/** A pin is drawn above its place, and centred on it. */
const getCollapsedCommentRect = (rect: Rect) => shiftInPlace({ ...rect }, { x: -rect.width / 2, y: -rect.height });

function getIconPartRect(element: ImQVElement, node: Element, selector: string) {
  const part = isIconViewLike(element) ? node.querySelector(selector) : null;
  return part && getClientRect(part);
}

function getOriginRect(element: ImQVElement, clientRect: Rect, node: Element) {
  if (isCommentPin(element)) return getCollapsedCommentRect(clientRect);
  // A tip that hangs from the sheet is left out: the handle for new lines would lie over the sheet's grip.
  const sheet = node.querySelector('.ElementSheet');
  return getIconPartRect(element, node, '.icon-container') ?? (sheet ? getClientRect(sheet) : clientRect);
}

function getUnscaledOriginOffset(element: ImQVElement, clientRect: Rect, node: Element, scale: number): Point {
  const origin = getOriginRect(element, clientRect, node);
  return {
    x: Math.round((origin.left + origin.width / 2 - clientRect.left) / scale),
    y: Math.round((origin.top + origin.height / 2 - clientRect.top) / scale),
  };
}

function getFeatureSuggestionsHeight(node: Element, gridSize: number) {
  const strip = node.querySelector('.FeatureSuggestions:not(.slide-leave)');
  return strip ? strip.clientHeight - SUGGESTIONS_OVERLAP * gridSize : 0;
}

type MeasuringArgs = {
  id: string;
  element: ImQVElement;
  node: Element;
  gridSize: number;
  zoom: Zoom;
  workspaceSection?: WorkspaceSection;
};

/** Reads an element's boxes off the page and turns them into pixels of the canvas document at zoom 1. */
export function measureElementNode(args: MeasuringArgs): ElementMeasurement {
  const { id, element, node, gridSize, zoom, workspaceSection } = args;
  const canvasOffset = measurementsRegistry.getCanvasViewportTranslation();
  const toCanvas = (rect: Rect) => unTransformMeasurementsInPlace(shiftInPlace({ ...rect }, canvasOffset), zoom);

  const clientRect = getClientRect(node);
  // The strip's layout height knows no zoom, so it is scaled to match the client rectangle.
  const stripHeight = getFeatureSuggestionsHeight(node, gridSize) * zoom.scale;
  const box = toCanvas(removeFeatureSuggestionsHeightInPlace({ ...clientRect }, stripHeight));
  const titleRect = getIconPartRect(element, node, '.title-container');

  return {
    ...box,
    id,
    ...(workspaceSection && { workspaceSection }),
    section: getSection(element),
    elementType: getElementType(element),
    originOffset: getUnscaledOriginOffset(element, clientRect, node, zoom.scale),
    rects: [isCommentPin(element) ? getCollapsedCommentRect(box) : box, ...(titleRect ? [toCanvas(titleRect)] : [])],
  };
}
