import { AppSplash } from '../auth/modals/splash/AppSplash.tsx';
import { useEndedSessionWatch } from '../auth/useEndedSessionWatch.ts';
import { useSpellCheckStatus } from '../components/electron/useSpellCheckStatus.ts';
import { IconPreloader } from '../components/icons/IconPreloader.tsx';
import { DebugManager } from '../debug/DebugManager.ts';
import { SheetPortalMountPoint } from '../mobile/structural/sheet/SheetPortal.ts';
import { useAppVisibilityEvents } from '../offline/appVisibility/useAppVisibilityEvents.ts';
import { useRehydrationAnnouncement } from '../offline/cache/useRehydrationAnnouncement.ts';
import { PlatformManager } from '../platform/components/PlatformManager.tsx';
import { isPlatformIframe } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import { lazyView } from '../routing/lazyView.tsx';
import type { RouteViewProps } from '../routing/matchRoutes.ts';
import { useAreScreensOpen } from '../routing/openScreens.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { ToastProvider } from '../structural/toast/ToastProvider.tsx';
import { HeadingStyleManager } from '../theme/HeadingStyleManager.tsx';
import { ThemeManager } from '../theme/ThemeManager.tsx';
import { useInterfaceSettingsWatch } from '../user/account/interfaceSettings/useInterfaceSettingsWatch.ts';
import { classNames } from '../utils/classNames.ts';
import { GridSizeManager } from '../utils/grid/GridSizeManager.tsx';
import { getOneTrustSettings } from './oneTrust/oneTrustConfig.ts';

const OneTrustManager = lazyView(() => import('./oneTrust/OneTrustManager.tsx'), 'OneTrustManager');

/** The frame around every screen. */
export function AppInitContainer({ children, location }: RouteViewProps) {
  const isEmbedded = useAppSelector((state) => isPlatformIframe(getPlatformDetailsSelector(state)));
  useRehydrationAnnouncement();
  useAppVisibilityEvents();
  useEndedSessionWatch();
  useSpellCheckStatus();
  useInterfaceSettingsWatch();
  const areScreensOpen = useAreScreensOpen();

  return (
    <div className={classNames('App', { 'in-iframe': isEmbedded })}>
      <ToastProvider>
        {/* The managers come first, so that the screens are measured in the right theme and at the right size. */}
        <ThemeManager />
        <HeadingStyleManager />
        <GridSizeManager />
        {areScreensOpen && children}
        <IconPreloader />
        {getOneTrustSettings() && <OneTrustManager />}
        <AppSplash location={location} />
        <PlatformManager />
        <SheetPortalMountPoint />
        <DebugManager />
      </ToastProvider>
    </div>
  );
}
