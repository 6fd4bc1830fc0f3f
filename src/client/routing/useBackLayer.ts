import { useEffect, useEffectEvent } from 'react';
import { addLayer, settleLayers } from './backLayers.ts';

/** A step back closes the layer that became active last, and the page stays. */
export function useBackLayer(isActive: boolean, onBack: () => void) {
  const handleBack = useEffectEvent(onBack);
  // A reload closes the layers, but keeps the entry.
  useEffect(settleLayers, []);
  useEffect(() => (isActive ? addLayer({ onBack: () => handleBack() }) : undefined), [isActive]);
}
