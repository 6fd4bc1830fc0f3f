import { type ReactNode, useEffect, useState } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { AnimationLock } from '../../animations/AnimationLock.tsx';
import { TOGGLE_BUTTON_TRANSITION_LENGTH } from './ToggleButton.tsx';
import './ToggleContents.scss';

const TOGGLE_TRANSITION_DURATION = TOGGLE_BUTTON_TRANSITION_LENGTH - 32;
const SETTLE_MS = 20;

type ToggleContentsProps = {
  active?: boolean;
  disabled?: boolean;
  loading?: boolean;
  forcedHeight?: number | 'auto';
  duration?: number;
  easing?: string;
  children: ReactNode;
};

/** Folds its contents away as they were before it closed, so a caller may drop them in the same render. */
export function ToggleContents(props: ToggleContentsProps) {
  const { active = false, disabled, loading, forcedHeight, children } = props;
  const { duration = TOGGLE_TRANSITION_DURATION, easing = 'ease-out' } = props;
  const [hasContents, setHasContents] = useState(active);
  if (active && !hasContents) setHasContents(true);

  useEffect(() => {
    if (active) return;
    const timer = setTimeout(() => setHasContents(false), duration + SETTLE_MS);
    return () => clearTimeout(timer);
  }, [active, duration]);

  return (
    <div
      className={classNames('ToggleContents', { active, disabled, loading })}
      style={{ transitionDuration: `${duration}ms`, transitionTimingFunction: easing }}
      inert={!active || disabled}
      aria-busy={loading}
    >
      <div className="toggle-contents-window">
        {hasContents && (
          <div style={{ height: forcedHeight }}>
            <AnimationLock animating={!active}>{children}</AnimationLock>
          </div>
        )}
      </div>
    </div>
  );
}
