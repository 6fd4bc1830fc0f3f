import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './Badge.scss';

export const Badge = ({ className, children }: { className?: string; children: ReactNode }) => (
  <span className={classNames('Badge', className)}>{children}</span>
);
