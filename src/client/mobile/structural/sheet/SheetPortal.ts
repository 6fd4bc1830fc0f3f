import { createPortalComponent, PortalName } from '../../../structural/createPortalComponent.tsx';

export const { Portal: SheetPortal, PortalMountPoint: SheetPortalMountPoint } = createPortalComponent(PortalName.Sheet);
