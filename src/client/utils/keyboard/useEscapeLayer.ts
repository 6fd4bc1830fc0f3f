import { type RefObject, useEffectEvent, useLayoutEffect, useMemo } from 'react';
import { isForInputMethod } from './keyBindings.ts';

type Layer = { order: number; ref?: RefObject<Element | null>; onEscape(): void };

const layers: Layer[] = [];
let layersOpened = 0;

function handleKeyDown(event: KeyboardEvent) {
  const layer = layers.at(-1);
  if (!layer || event.key !== 'Escape' || isForInputMethod(event)) return;

  // What lies inside the layer hears the key first, and keeps it by stopping its propagation.
  const isFromInside = event.target instanceof Node && layer.ref?.current?.contains(event.target);
  if (isFromInside && event.eventPhase === Event.CAPTURING_PHASE) return;

  event.stopPropagation();
  if (!event.repeat) layer.onEscape();
}

function addLayer(layer: Layer) {
  layers.push(layer);
  layers.sort((a, b) => a.order - b.order);
  document.addEventListener('keydown', handleKeyDown, true);
  document.addEventListener('keydown', handleKeyDown);

  return () => {
    layers.splice(layers.indexOf(layer), 1);
    if (layers.length > 0) return;
    document.removeEventListener('keydown', handleKeyDown, true);
    document.removeEventListener('keydown', handleKeyDown);
  };
}

/** Escape goes to the layer that became active last. A layer without a handler shields those below it. */
export function useEscapeLayer(isActive: boolean, onEscape: (() => void) | undefined, ref?: Layer['ref']) {
  // The order is counted while drawing: effects run from the inside out, which would put a modal above its own popup.
  const order = useMemo(() => (isActive ? ++layersOpened : 0), [isActive]);
  const handleEscape = useEffectEvent(() => onEscape?.());

  // The layer is added with the drawing: a dialog that can be seen takes the key.
  useLayoutEffect(() => (order ? addLayer({ order, ref, onEscape: () => handleEscape() }) : undefined), [order, ref]);
}
