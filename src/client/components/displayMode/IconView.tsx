import type { ComponentProps, ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './displayMode.scss';

export type IconViewProps = ComponentProps<'div'> & {
  iconElement: ReactNode;
  titleElement: ReactNode;
  secondaryElement?: ReactNode;
};

export const IconView = ({ iconElement, titleElement, secondaryElement, className, ...props }: IconViewProps) => (
  <div {...props} className={classNames('IconView', className)}>
    <div className="background" />
    <div className="icon-container drag-handle">{iconElement}</div>
    <div className="details-container title-container">
      {titleElement}
      {secondaryElement && <div className="secondary-details-container">{secondaryElement}</div>}
    </div>
  </div>
);
