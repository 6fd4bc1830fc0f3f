import { AppSplash } from '../auth/modals/splash/AppSplash.tsx';
import { IconPreloader } from '../components/icons/IconPreloader.tsx';
import { isPlatformIframe } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import type { RouteViewProps } from '../routing/matchRoutes.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { ToastProvider } from '../structural/toast/ToastProvider.tsx';
import { ThemeManager } from '../theme/ThemeManager.tsx';
import { classNames } from '../utils/classNames.ts';
import { GridSizeManager } from '../utils/grid/GridSizeManager.tsx';

/** The frame around every screen. */
export function AppInitContainer({ children, location }: RouteViewProps) {
  const isEmbedded = useAppSelector((state) => isPlatformIframe(getPlatformDetailsSelector(state)));

  return (
    <div className={classNames('App', { 'in-iframe': isEmbedded })}>
      <ToastProvider>
        {/* These two come first, so that the screens are measured in the right theme and at the right size. */}
        <ThemeManager />
        <GridSizeManager />
        {children}
        <IconPreloader />
        <AppSplash location={location} />
      </ToastProvider>
    </div>
  );
}
