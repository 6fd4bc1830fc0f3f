import { getIsLocalCacheHydrated } from '../../store/localCacheSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { LogoSpinner, type LogoSpinnerProps } from './LogoSpinner.tsx';
import './PageLoader.scss';

const INITIAL_PAGE_LOADER_OVERLAY_ID = 'initial-page-loader-overlay';

export const PageLoaderMain = ({ logoAnimate = true, ...props }: LogoSpinnerProps & { logoAnimate?: boolean }) => (
  <div className="PageLoaderMain WorkspacePositioner">
    <main className="Main">
      <LogoSpinner {...props} animate={logoAnimate} />
    </main>
  </div>
);

/** The empty workspace, drawn with the classes of the real frame. */
export function PageLoader() {
  const isHydrated = useAppSelector(getIsLocalCacheHydrated);

  return (
    <div className="PageLoader">
      <div className="WorkspaceWrapper">
        <header className="AppHeader">
          <div className="WorkspaceToolsHeader header-tools" />
        </header>
        <div className="Workspace">
          <div className="WorkspacePositioner">
            <div id="toolbar" className="Toolbar" />
            {!isHydrated && <PageLoaderMain />}
          </div>
        </div>
        <div className="MobileToolbar" />
      </div>
    </div>
  );
}

export const InitialPageLoader = () => (
  <div id={INITIAL_PAGE_LOADER_OVERLAY_ID} className="InitialPageLoader">
    <div className="fake-pwa-header" />
    <PageLoader />
  </div>
);
