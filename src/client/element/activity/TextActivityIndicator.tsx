/*
 * Draws a short text in a badge, which turns `wide` from two characters on: 4 stays narrow, 12 and
 * "New" do not.
 */
import type { ComponentProps } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './activityIndicators.scss';

type TextActivityIndicatorProps = Omit<ComponentProps<'div'>, 'children'> & { children?: string | number };

export const TextActivityIndicator = ({ children = '', className, ...props }: TextActivityIndicatorProps) => (
  <div {...props} className={classNames('TextActivityIndicator', className, { wide: String(children).length > 1 })}>
    <div className="text">{children}</div>
  </div>
);
