import { type MouseEvent, type ReactNode, useEffect, useState } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { Tick } from '../../animations/Tick.tsx';
import { StyledButton } from '../../buttons/StyledButton.tsx';
import './SuccessTransitionButton.scss';

const PHASES = [
  { className: 'transition-in', duration: 100 },
  { className: 'transition-steady', duration: 400 },
  { className: 'transition-out', duration: 100 },
];

type SuccessTransitionButtonProps = {
  /** Answers false, at once or through a promise, when there is no success to show. */
  onClick: (event: MouseEvent) => unknown;
  successText: string;
  className?: string;
  children: ReactNode;
};

export function SuccessTransitionButton({ onClick, successText, className, children }: SuccessTransitionButtonProps) {
  const [phasesBegun, setPhasesBegun] = useState(0);

  useEffect(() => {
    const phase = PHASES[phasesBegun - 1];
    if (!phase) return;
    const timer = setTimeout(() => setPhasesBegun((phasesBegun + 1) % (PHASES.length + 1)), phase.duration);
    return () => clearTimeout(timer);
  }, [phasesBegun]);

  async function handleClick(event: MouseEvent) {
    if ((await onClick(event)) !== false) setPhasesBegun(1);
  }

  const phaseClasses = PHASES.slice(0, phasesBegun).map((phase) => phase.className);
  return (
    <StyledButton className={classNames('SuccessTransitionButton', className, ...phaseClasses)} onClickFn={handleClick}>
      <span className="resting">{children}</span>
      <span className="success-transition" aria-live="polite">
        {phasesBegun > 0 && (
          <>
            <Tick /> {successText}
          </>
        )}
      </span>
    </StyledButton>
  );
}
