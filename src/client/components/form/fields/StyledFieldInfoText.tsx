import type { ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import './StyledFieldInfoText.scss';

export const StyledFieldInfoText = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={classNames('StyledFieldInfoText', className)}>{children}</div>
);
