import { classNames } from '../../utils/classNames.ts';
import { Button, type ButtonProps } from './Button.tsx';
import './LinkButton.scss';

/** A button that looks like a link in running text; a quiet one with the class "secondary". */
export const LinkButton = ({ className, ...props }: ButtonProps) => (
  <Button {...props} className={classNames('LinkButton', className)} />
);
