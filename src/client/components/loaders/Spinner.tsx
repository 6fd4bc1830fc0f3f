import { useId } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './Spinner.scss';

export type SpinnerProps = { className?: string; strokeWeightMultiplier?: number };

export function Spinner({ className, strokeWeightMultiplier = 1 }: SpinnerProps) {
  // Each gradient has its own id. With one for all, every spinner on the page would take the colour of the first.
  const gradientId = useId();
  return (
    <span className={classNames('Spinner', className)} role="progressbar" aria-label="Loading">
      <svg className="spinner-wrapper spinner-container circular" viewBox="25 25 50 50" aria-hidden="true">
        <linearGradient id={gradientId} x2="0" y2="1">
          <stop offset="0%" />
          <stop offset="90%" stopOpacity="0" />
        </linearGradient>
        <circle
          className="path spinner-line"
          cx="50"
          cy="50"
          r="20"
          stroke={`url(#${gradientId})`}
          strokeWidth={2 * strokeWeightMultiplier}
        />
      </svg>
    </span>
  );
}
