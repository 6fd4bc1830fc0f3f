import { type ReactNode, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { getFloatingPanelMountPoint } from './floatingPanelUtils.ts';

/** Draws its children in the layer that was on top when they appeared. */
export function FloatingLayer({ mountPointSelector, children }: { mountPointSelector?: string; children: ReactNode }) {
  const [mountPoint, setMountPoint] = useState<Element | null>(null);

  // The layer is looked for after drawing, because it may come in the same update.
  useLayoutEffect(() => {
    if (!mountPoint?.isConnected) setMountPoint(getFloatingPanelMountPoint(mountPointSelector));
  });

  return mountPoint && createPortal(children, mountPoint);
}
