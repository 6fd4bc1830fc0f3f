import { zoomState } from '../../canvas/zoom/zoomStateSingleton.ts';

// One observer serves all elements. It reports after layout, so reading boxes in its callback forces none.

const measurers = new Map<Element, () => void>();
const dueNodes = new Set<Element>();
let observer: ResizeObserver | undefined;

/** Those of a preview carry no id. */
const getElementNodesInside = (node: Element) => node.querySelectorAll('.Element');

function measureDueNodes() {
  // In the middle of a gesture the page shows another zoom than the one that is known.
  if (zoomState.getIsZooming()) return zoomState.registerZoomEndSubscriber(requestDueMeasuring);

  for (const node of dueNodes) measurers.get(node)?.();
  dueNodes.clear();
}

function handleReports(entries: ResizeObserverEntry[]) {
  for (const { target } of entries) {
    dueNodes.add(target);
    // The cards of a column move with it, and with each other's growth, without changing their size.
    for (const inner of getElementNodesInside(target)) dueNodes.add(inner);
  }
  measureDueNodes();
}

/** Has the node measured in the next frame, whether or not its size changes. */
export function requestMeasuring(node: Element) {
  if (!measurers.has(node)) return;
  observer?.unobserve(node);
  observer?.observe(node);
}

export const requestMeasuringInside = (node: Element) => getElementNodesInside(node).forEach(requestMeasuring);

const requestDueMeasuring = () => dueNodes.forEach(requestMeasuring);

/** Calls `measure` in the next frame and after every change of the node's size. Answers the function that stops it. */
export function observeForMeasuring(node: Element, measure: () => void) {
  if (typeof ResizeObserver !== 'undefined') observer ??= new ResizeObserver(handleReports);
  measurers.set(node, measure);
  observer?.observe(node);

  return () => {
    measurers.delete(node);
    dueNodes.delete(node);
    observer?.unobserve(node);
  };
}
