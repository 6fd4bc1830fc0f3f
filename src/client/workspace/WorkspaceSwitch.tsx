import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { InitialPageLoader } from '../components/loaders/PageLoader.tsx';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { MobileComponentSwitch } from '../structural/MobileComponentSwitch.tsx';
import { DesktopWorkspace } from './DesktopWorkspace.tsx';

const MobileWorkspace = lazyView(
  () => import('../mobile/MobileWorkspace.tsx'),
  'MobileWorkspace',
  <InitialPageLoader />,
);

/** The mobile layout is loaded side by side with the board's contents, instead of after them. */
export const layoutLoading =
  platformSingleton.appMode === QuorvineApplicationMode.mobile ? MobileWorkspace.preload() : undefined;

export const WorkspaceSwitch = MobileComponentSwitch(DesktopWorkspace, MobileWorkspace);
