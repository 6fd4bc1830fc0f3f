import type { History } from 'history';

// A sheet on a phone has no address, and yet a step back closes it. For that, each has an entry of its own in the
// browser's history. It copies all that the router knows of the entry below, so the router takes the two for one, and the
// next address takes its place.

type BackLayer = { onBack(): void };

const layers = new Set<BackLayer>();
let isLeaving = false;
let hasOpenedPage = false;

/** How many entries of layers lie over that of the page. The browser keeps it with the entry, also over a reload. */
export const getLayerDepth = (): number => window.history.state?.layers ?? 0;

export const setLayerDepth = (depth: number) =>
  window.history.replaceState({ ...window.history.state, layers: depth }, '');

/** Has to be called when another page takes the place of a layer's entry, which may just be about to be left. */
export function noteOpenedPage() {
  hasOpenedPage = isLeaving;
}

/** Gives the layers that are open their entries, and leaves the entries of those that are gone. */
function settle() {
  if (isLeaving) return;
  const surplus = getLayerDepth() - layers.size;
  if (surplus > 0) {
    isLeaving = true;
    window.history.go(-surplus);
  }
  for (let depth = getLayerDepth(); depth < layers.size; ) {
    window.history.pushState({ ...window.history.state, layers: ++depth }, '');
  }
}

/** The entries are settled later: one sheet often takes the place of another, and its entry too. */
export const settleLayers = () => queueMicrotask(settle);

export function addLayer(layer: BackLayer) {
  layers.add(layer);
  settleLayers();
  return () => {
    layers.delete(layer);
    settleLayers();
  };
}

/**
 * The page may have changed its address while a layer lay over it. The entry below takes that over. Another page, as a
 * double tap opens it whose first tap has closed the layer, gets an entry above.
 */
function takeAddressAlong({ location, createHref }: History) {
  const { key, state } = location;
  const method = hasOpenedPage && getLayerDepth() === 0 ? 'pushState' : 'replaceState';
  hasOpenedPage = false;
  window.history[method]({ ...window.history.state, key, usr: state }, '', createHref(location));
}

/** Has to be called before the history listens: a browser tells those who listen in the order in which they came. */
export function followStepsBefore(getHistory: () => History) {
  function handleStep(event: PopStateEvent) {
    if (isLeaving) {
      // Nobody has gone back, so what has been opened meanwhile stays.
      event.stopImmediatePropagation();
      isLeaving = false;
      takeAddressAlong(getHistory());
    } else {
      for (const layer of [...layers].slice(getLayerDepth()).reverse()) {
        layers.delete(layer);
        layer.onBack();
      }
    }
    // A step forward leads to the entry of a layer that is closed by now.
    settle();
  }
  window.addEventListener('popstate', handleStep, { capture: true });
}
