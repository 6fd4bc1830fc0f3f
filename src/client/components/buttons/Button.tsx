import type { ComponentProps, MouseEventHandler } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './Button.scss';

export type ButtonProps = ComponentProps<'button'> & {
  onClickFn?: MouseEventHandler<HTMLButtonElement>;
  onDoubleClickFn?: MouseEventHandler<HTMLButtonElement>;
};

/** A button without any look of its own. It submits a form only when its `type` says so. */
export function Button({ className, onClickFn, onClick, onDoubleClick, onDoubleClickFn, ...props }: ButtonProps) {
  return (
    <button
      type="button"
      {...props}
      className={classNames('Button', className)}
      onClick={onClickFn ?? onClick}
      onDoubleClick={onDoubleClick ?? onDoubleClickFn}
    />
  );
}
