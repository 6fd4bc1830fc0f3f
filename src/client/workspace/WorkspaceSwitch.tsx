import { QuorvineApplicationMode } from '#common/platform/platformTypes.ts';
import { InitialPageLoader } from '../components/loaders/PageLoader.tsx';
import { MobileComponentSwitch } from '../mobile/MobileComponentSwitch.tsx';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { DesktopWorkspace } from './DesktopWorkspace.tsx';

const MobileWorkspace = lazyView(
  async () => (await import('../mobile/MobileWorkspace.tsx')).MobileWorkspace,
  <InitialPageLoader />,
);

// Side by side with the board's contents, instead of after them.
if (platformSingleton.appMode === QuorvineApplicationMode.mobile) void MobileWorkspace.preload();

export const WorkspaceSwitch = MobileComponentSwitch(DesktopWorkspace, MobileWorkspace);
