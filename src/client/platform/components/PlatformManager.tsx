import { usePwaDetection } from '../../pwaApp/usePwaDetection.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { UpdateRequiredManager } from '../../version/UpdateRequiredManager.tsx';
import { isPlatformNativeApp } from '../platformDetailsUtils.ts';
import { platformSingleton } from '../platformSingleton.ts';
import { useLockScreenOrientationPortraitDuringOnboarding } from '../screenOrientation/useLockScreenOrientationPortrait.ts';
import { useScreenOrientationListener } from '../screenOrientation/useScreenOrientationListener.ts';
import { PlatformSupportManager } from './PlatformSupportManager.tsx';
import { usePixelRatioAdjustment } from './usePixelRatioAdjustment.ts';
import { usePlatformBodyClassManager } from './usePlatformBodyClassManager.ts';
import { VersionBlockingManager } from './VersionBlockingManager.tsx';

const NativeAppBridges = lazyView(() => import('../../nativeBridges/NativeAppBridges.tsx'), 'NativeAppBridges');

/** Keeps the page in step with the platform, and says so where browser or version will not do. */
export function PlatformManager() {
  usePlatformBodyClassManager();
  usePixelRatioAdjustment();
  useScreenOrientationListener();
  useLockScreenOrientationPortraitDuringOnboarding();
  usePwaDetection();

  return (
    <>
      <PlatformSupportManager />
      <VersionBlockingManager />
      <UpdateRequiredManager />
      {isPlatformNativeApp(platformSingleton) && <NativeAppBridges />}
    </>
  );
}
