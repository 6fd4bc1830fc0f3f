import { useEffect, useEffectEvent } from 'react';
import { selectIsMobileAppMode } from '../platform/platformSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { addLayer, settleLayers } from './backLayers.ts';

/** On a phone, a step back closes the layer that became active last, and the page stays. */
export function useBackLayer(isActive: boolean, onBack: () => void) {
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const isLayer = isActive && isMobile;
  const handleBack = useEffectEvent(onBack);
  // A reload closes the layers, but keeps the entry.
  useEffect(settleLayers, []);
  useEffect(() => (isLayer ? addLayer({ onBack: () => handleBack() }) : undefined), [isLayer]);
}
