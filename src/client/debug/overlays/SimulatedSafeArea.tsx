import { useEffect } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { DEBUG_TOOLS } from '../debugConstants.ts';
import { debugToolProperty } from '../debugStateSelector.ts';

const SAFE_AREA_PROPERTY = '--capacitor-safe-area-bottom';
const SAFE_AREA_HEIGHT = '25px';

/** Makes the mobile layout keep clear of the bottom as on a phone without a button there, and marks that room. */
export function SimulatedSafeArea() {
  const isOn = useAppSelector(debugToolProperty(DEBUG_TOOLS.MOBILE, 'simulateCapacitorSafeAreaBottom'));

  useEffect(() => {
    if (!isOn) return undefined;
    const { style } = document.documentElement;
    const valueBefore = style.getPropertyValue(SAFE_AREA_PROPERTY);
    style.setProperty(SAFE_AREA_PROPERTY, SAFE_AREA_HEIGHT);
    return () => style.setProperty(SAFE_AREA_PROPERTY, valueBefore);
  }, [isOn]);

  return isOn && <div className="SimulatedSafeArea mobile-debug-container debug-capacitor-safe-area-bottom" />;
}
