import type { MouseEventHandler } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import './VisibilityButton.scss';

type VisibilityButtonProps = { onClick: MouseEventHandler; isVisible: boolean; isFocused: boolean; error?: unknown };

/** Lies over the right end of the password input that it follows. */
export const VisibilityButton = ({ onClick, isVisible, isFocused, error }: VisibilityButtonProps) => (
  <input
    type="button"
    className={classNames('VisibilityButton', { 'has-input-focus': isFocused, error })}
    value={isVisible ? 'Hide' : 'Show'}
    onClick={onClick}
  />
);
