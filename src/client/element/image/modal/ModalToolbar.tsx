import type { ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';

type ModalToolbarProps = {
  className?: string;
  isPresentationMode?: boolean;
  /** Whether the tools are those of another mode than viewing. */
  isSecondary?: boolean;
  children: ReactNode;
};

export const ModalToolbar = ({ className, isPresentationMode, isSecondary, children }: ModalToolbarProps) => (
  <div className={classNames('ModalToolbar', className)}>
    <div className={classNames('ModalToolbarBody', { truncate: isPresentationMode })}>
      <div
        id={isSecondary ? 'image-modal-toolbar-secondary-tools' : undefined}
        className={`toolbar-animation-container ${isSecondary ? 'secondary' : 'primary'}`}
      >
        {children}
      </div>
    </div>
  </div>
);
