import { zoomState } from '../../canvas/zoom/zoomStateSingleton.ts';
import type { ObserverRootOptions } from './observerRootOptions.ts';

type Watch = { observer: IntersectionObserver; root: Element | null; nodeCount: number };

// All elements of one scrolling container share an observer.
const watches = new Map<ObserverRootOptions, Watch>();
const listeners = new Map<Element, (isVisible: boolean) => void>();
const dueStates = new Map<Element, boolean>();

function applyDueStates() {
  for (const [node, isVisible] of dueStates) listeners.get(node)?.(isVisible);
  dueStates.clear();
}

function handleReports(entries: IntersectionObserverEntry[]) {
  // A report may name a node more than once; its last entry is the newest.
  for (const { target, isIntersecting, boundingClientRect } of entries) {
    const isLaidOut = boundingClientRect.width > 0 || boundingClientRect.height > 0;
    if (isLaidOut) dueStates.set(target, isIntersecting);
  }

  if (zoomState.getIsZooming()) zoomState.registerZoomEndSubscriber(applyDueStates);
  else applyDueStates();
}

function getWatch(options: ObserverRootOptions): Watch {
  const held = watches.get(options);
  if (held?.root?.isConnected) return held;

  const root = document.querySelector(options.rootSelector);
  if (held?.root === root) return held;

  const observer = new IntersectionObserver(handleReports, { root, rootMargin: options.rootMargin });
  const watch = { observer, root, nodeCount: 0 };
  watches.set(options, watch);
  return watch;
}

/** Tells whether the node is in or near view, at once and on every change. Answers the function that stops it. */
export function observeVisibility(node: Element, options: ObserverRootOptions, onChange: (isVisible: boolean) => void) {
  const watch = getWatch(options);
  watch.nodeCount += 1;
  watch.observer.observe(node);
  listeners.set(node, onChange);

  return () => {
    watch.nodeCount -= 1;
    watch.observer.unobserve(node);
    listeners.delete(node);
    dueStates.delete(node);
    if (watch.nodeCount === 0 && watches.get(options) === watch) watches.delete(options);
  };
}
