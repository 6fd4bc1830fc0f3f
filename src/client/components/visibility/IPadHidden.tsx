import type { ReactNode } from 'react';
import { PlatformType } from '#common/platform/platformTypes.ts';
import { getPlatformTypeSelector, selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';

/** Hides its children on an iPad and in the mobile layout. */
export function IPadHidden({ children }: { children?: ReactNode }) {
  const isHidden = useAppSelector(
    (state) => getPlatformTypeSelector(state) === PlatformType.ipad || selectIsMobileAppMode(state),
  );
  return isHidden ? null : children;
}
