import { classNames } from '#client/utils/classNames.ts';
import './ToggleButton.scss';

export const TOGGLE_BUTTON_TRANSITION_LENGTH = 160;

export type ToggleButtonProps = { active?: boolean; noTransition?: boolean; duration?: number; easing?: string };

/** Only the picture of a switch; `ToggleInput` is the control. */
export function ToggleButton({ active, noTransition, duration, easing = 'ease-in-out' }: ToggleButtonProps) {
  const getTransitionStyle = (property: string) =>
    duration && !noTransition ? { transition: `${duration}ms ${easing} ${property}` } : undefined;

  return (
    <span className={classNames('ToggleButton', { active, 'no-transition': noTransition })}>
      <span className="toggle-active-background" style={getTransitionStyle('opacity')} />
      <span className="toggle-thumb" style={getTransitionStyle('transform')} />
    </span>
  );
}
