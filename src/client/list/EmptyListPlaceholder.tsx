import type { ReactNode } from 'react';
import { classNames } from '../utils/classNames.ts';

const placeholderDefault = (
  <div className="default-placeholder">
    <div className="background" />
  </div>
);

export const EmptyListPlaceholder = ({ isHovered, children }: { isHovered: boolean; children?: ReactNode }) => (
  <div className={classNames('EmptyListPlaceholder', { hovered: isHovered })}>{children ?? placeholderDefault}</div>
);
