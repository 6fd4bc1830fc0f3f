import type { ReactElement } from 'react';
import { TransitionGroup } from './TransitionGroup.tsx';

export type FadeProps = {
  show?: boolean;
  /** Without it the child comes and goes at once. */
  fadeIn?: boolean;
};

type Props = FadeProps & { duration?: number; children: ReactElement<{ className?: string }> };

/** The child's sheet includes `fade-transition-group-mixin`. */
export function Fade({ show = true, fadeIn = false, duration = 300, children }: Props) {
  const child = show ? children : null;
  if (!fadeIn) return child;
  return (
    <TransitionGroup name="fade" timeout={duration}>
      {child}
    </TransitionGroup>
  );
}
