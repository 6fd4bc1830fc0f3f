import { useEffect, useEffectEvent } from 'react';

// A sheet on a phone has no address, and yet a step back closes it. For that, each has an entry of its own in the
// browser's history. It copies all that the router knows of the entry below, so the router takes the two for one, and the
// next address takes its place.

type Layer = { onBack(): void };

const layers = new Set<Layer>();
let isFollowing = false;
let isLeaving = false;

const getDepth = (): number => window.history.state?.layers ?? 0;

/** Gives the layers that are open their entries, and leaves the entries of those that are gone. */
function settle() {
  if (isLeaving) return;
  const surplus = getDepth() - layers.size;
  if (surplus > 0) {
    isLeaving = true;
    window.history.go(-surplus);
  }
  for (let depth = getDepth(); depth < layers.size; ) {
    window.history.pushState({ ...window.history.state, layers: ++depth }, '');
  }
}

function handleStep(event: PopStateEvent) {
  if (isLeaving) {
    // Nobody has gone back, so what has been opened meanwhile stays.
    event.stopImmediatePropagation();
    isLeaving = false;
  } else {
    for (const layer of [...layers].slice(getDepth()).reverse()) {
      layers.delete(layer);
      layer.onBack();
    }
  }
  // A step forward leads to the entry of a layer that is closed by now.
  settle();
}

/** A reload closes the layers, but keeps the entry. */
function followSteps() {
  if (isFollowing) return;
  isFollowing = true;
  window.addEventListener('popstate', handleStep, { capture: true });
  queueMicrotask(settle);
}

/** A step back closes the layer that became active last, and the page stays. */
export function useBackLayer(isActive: boolean, onBack: () => void) {
  const handleBack = useEffectEvent(onBack);
  useEffect(followSteps, []);

  useEffect(() => {
    if (!isActive) return;
    const layer = { onBack: () => handleBack() };
    layers.add(layer);
    // The entries are settled later: one sheet often takes the place of another, and its entry too.
    queueMicrotask(settle);
    return () => {
      layers.delete(layer);
      queueMicrotask(settle);
    };
  }, [isActive]);
}
