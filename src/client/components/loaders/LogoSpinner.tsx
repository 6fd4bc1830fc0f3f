/*
 * Draws the logo in a circle inside a fade, which receives the remaining props.
 */
import { classNames } from '../../utils/classNames.ts';
import { Fade, type FadeProps } from '../animations/Fade.tsx';
import { getLogoPath } from '../icons/logoUtils.ts';
import './LogoSpinner.scss';

export type LogoSpinnerProps = FadeProps & { animate?: boolean };

/**
 * Computed once for both paths.
 */
const MARK = getLogoPath(54, 3, 27);

/**
 * Without animate the stroke is left out. Its pathLength of 1 lets dashes be given as fractions of
 * the outline.
 */
export const LogoSpinner = ({ animate = true, ...fadeProps }: LogoSpinnerProps) => (
  <Fade {...fadeProps}>
    <div className={classNames('LogoSpinner', { animate })}>
      <svg viewBox="0 0 54 54" role="img" aria-label="Quorvine loading icon">
        <circle className="logo-spinner-circle" cx="27" cy="27" r="26.25" />
        <g className="logo-container">
          <path className="logo-mark" d={MARK} />
          {animate && <path className="logo-stroke animation-frame" d={MARK} pathLength="1" />}
        </g>
      </svg>
    </div>
  </Fade>
);
