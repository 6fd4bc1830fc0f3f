import { createPortalComponent, PortalName } from '#client/structural/createPortalComponent.tsx';

export const { Portal: SheetPortal, PortalMountPoint: SheetPortalMountPoint } = createPortalComponent(PortalName.Sheet);
