import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { Icon } from '../icons/Icon.tsx';
import { PopupTrigger, type PopupTriggerProps } from './PopupTrigger.tsx';
import './PopupToolButton.scss';

type PopupToolButtonProps = Omit<PopupTriggerProps, 'children'> & {
  icon?: ReactNode;
  text?: ReactNode;
  showArrow?: boolean;
};

export const PopupToolButton = ({ icon, text, showArrow, className, ...props }: PopupToolButtonProps) => (
  <PopupTrigger {...props} className={classNames('PopupToolButton highlight', className)}>
    {() => (
      <span className="button-content" id={`popup-${props.popupId}-button`}>
        {icon}
        {text && <span className="tool-text">{text}</span>}
        {showArrow && (
          <span className="arrow">
            <Icon name="menu-down-arrow" />
          </span>
        )}
      </span>
    )}
  </PopupTrigger>
);
