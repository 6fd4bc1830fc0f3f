/*
 * A Button with one more class for its stylesheet; the caller's classes are added.
 */
import { classNames } from '../../utils/classNames.ts';
import { Button, type ButtonProps } from './Button.tsx';
import './PillButton.scss';

export const PillButton = ({ className, ...props }: ButtonProps) => (
  <Button {...props} className={classNames('PillButton', className)} />
);
