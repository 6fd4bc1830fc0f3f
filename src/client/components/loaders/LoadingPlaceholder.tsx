/*
 * Draws an empty box in place of content that is still loading, with the mode as a class for the
 * stylesheet.
 */
import type { CSSProperties } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './LoadingPlaceholder.scss';

/** The sizes are in rem. */
type LoadingPlaceholderProps = {
  mode?: 'text' | 'icon';
  width?: number;
  height?: number;
  borderRadius?: number;
  className?: string;
  style?: CSSProperties;
};

export function LoadingPlaceholder(props: LoadingPlaceholderProps) {
  // The caller's style is applied last, so its width wins over the one in rem.
  const { mode = 'text', width = 100, height = 100, borderRadius = 0.4, className, style } = props;
  return (
    <div
      className={classNames('LoadingPlaceholder', mode, className)}
      style={{ width: `${width}rem`, height: `${height}rem`, borderRadius: `${borderRadius}rem`, ...style }}
    />
  );
}
