import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import type { IconViewProps } from './IconView.tsx';
import './displayMode.scss';

type DetailViewProps = IconViewProps & { previewElement?: ReactNode };

export const DetailView = ({
  previewElement,
  iconElement,
  titleElement,
  secondaryElement,
  className,
  ...props
}: DetailViewProps) => (
  <div {...props} className={classNames('DetailView', className)}>
    {previewElement}
    <div className="metadata-container">
      <div className="icon-container">{iconElement}</div>
      <div className="details-container">
        <div className="title-container">{titleElement}</div>
        {secondaryElement && <div className="secondary-details-container">{secondaryElement}</div>}
      </div>
    </div>
  </div>
);
