import { upperFirst } from 'es-toolkit';
import { type ComponentProps, createRef, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import './PortalMountPoint.scss';

export const PortalName = { Sheet: 'sheet', Toast: 'toast' } as const;
export type PortalName = (typeof PortalName)[keyof typeof PortalName];

/** A `Portal` shows its children only if the mount point is already there when it is drawn. */
export function createPortalComponent(name: PortalName) {
  const mountPoint = createRef<HTMLDivElement>();
  return {
    PortalMountPoint: (props: ComponentProps<'div'>) => (
      <div {...props} ref={mountPoint} className={`PortalMountPoint ${upperFirst(name)}PortalMountPoint`} />
    ),
    Portal: ({ children }: { children?: ReactNode }) =>
      mountPoint.current && createPortal(children, mountPoint.current),
  };
}
