import { memo, type ReactNode } from 'react';

/** While `animating`, the children stay as they were before it began. */
export const AnimationLock = memo(
  ({ children }: { animating?: boolean; children?: ReactNode }) => children,
  (_previous, next) => !!next.animating,
);
