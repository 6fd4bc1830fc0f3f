import { classNames } from '../../utils/classNames.ts';
import { Spinner } from '../loaders/Spinner.tsx';
import { Button, type ButtonProps } from './Button.tsx';
import './StyledButton.scss';

type StyledButtonProps = ButtonProps & {
  /** A spinner takes the label's place; the width stays. */
  busy?: boolean;
};

/** Looks by class: "primary", "secondary" (the default), "outlined" or "danger"; sizes "thin" and "full-width". */
export const StyledButton = ({ className, busy, children, ...props }: StyledButtonProps) => (
  <Button {...props} aria-busy={busy || undefined} className={classNames('StyledButton', className, { busy })}>
    {children}
    {busy && <Spinner strokeWeightMultiplier={2} />}
  </Button>
);
