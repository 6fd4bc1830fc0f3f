/*
 * Small wrappers that put their children into a div with a fixed class, to which the caller's
 * class is added.
 */
import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './layouts.scss';

export type LayoutProps = { className?: string; children?: ReactNode };

export const ColumnLayout = ({ className, children }: LayoutProps) => (
  <div className={classNames('ColumnLayout', className)}>{children}</div>
);

export const RowLayout = ({ className, children }: LayoutProps) => (
  <div className={classNames('RowLayout', className)}>{children}</div>
);

/**
 * The inner div turns any number of children into one item.
 */
export const FlexCenter = ({ className, children }: LayoutProps) => (
  <div className={classNames('FlexCenter', className)}>
    <div className="flex-center-content">{children}</div>
  </div>
);

/**
 * React writes bare numbers as pixels, so x and y are distances in px from the left and the top.
 */
export const AbsolutePositioner = ({ x, y, className, children }: LayoutProps & { x: number; y: number }) => (
  <div className={classNames('AbsolutePositioner', className)} style={{ top: y, left: x }}>
    {children}
  </div>
);
