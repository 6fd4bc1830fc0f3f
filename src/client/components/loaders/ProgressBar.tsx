import { classNames } from '../../utils/classNames.ts';
import './ProgressBar.scss';

type ProgressBarProps = {
  /** Without it the bar is full and says only that something is under way. */
  percentageComplete?: number;
  /** Diagonal stripes, which `animate` sets moving. */
  barbershop?: boolean;
  animate?: boolean;
};

export const ProgressBar = ({ percentageComplete, barbershop, animate }: ProgressBarProps) => (
  <span className="ProgressBar" role="progressbar" aria-label="Progress" aria-valuenow={percentageComplete}>
    <span className={classNames('bar', { barbershop, animate })} style={{ width: `${percentageComplete ?? 100}%` }} />
  </span>
);
