import { UpdateRequiredManager } from '../../version/UpdateRequiredManager.tsx';
import { useLockScreenOrientationPortraitDuringOnboarding } from '../screenOrientation/useLockScreenOrientationPortrait.ts';
import { useScreenOrientationListener } from '../screenOrientation/useScreenOrientationListener.ts';
import { PlatformSupportManager } from './PlatformSupportManager.tsx';
import { usePixelRatioAdjustment } from './usePixelRatioAdjustment.ts';
import { usePlatformBodyClassManager } from './usePlatformBodyClassManager.ts';
import { VersionBlockingManager } from './VersionBlockingManager.tsx';

/** Keeps the page in step with the platform, and says so where browser or version will not do. */
export function PlatformManager() {
  usePlatformBodyClassManager();
  usePixelRatioAdjustment();
  useScreenOrientationListener();
  useLockScreenOrientationPortraitDuringOnboarding();

  return (
    <>
      <PlatformSupportManager />
      <VersionBlockingManager />
      <UpdateRequiredManager />
    </>
  );
}
