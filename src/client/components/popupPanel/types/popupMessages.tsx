import type { ReactNode } from 'react';
import { classNames } from '#client/utils/classNames.ts';
import { AnchorButton } from '../../buttons/AnchorButton.tsx';
import { Icon } from '../../icons/Icon.tsx';
import { SpinnerContainer } from '../../loaders/SpinnerContainer.tsx';
import './popupLayouts.scss';

type BlockProps = { className?: string; children?: ReactNode };

export const EmptyPopupMessage = ({
  image,
  message,
  secondary,
}: {
  image?: ReactNode;
  message?: ReactNode;
  secondary?: ReactNode;
}) => (
  <div className="EmptyPopupMessage">
    <div className="image-container">{image}</div>
    <p className="description">{message}</p>
    <p className="secondary">{secondary}</p>
  </div>
);

export const PopupEmptyContent = ({
  message,
  showSpinner,
  className,
  children,
}: BlockProps & { message?: ReactNode; showSpinner?: boolean }) => (
  <div className={classNames('PopupEmptyContent', className)}>
    {message && <p>{message}</p>}
    <SpinnerContainer show={showSpinner} />
    {children}
  </div>
);

export const PopupErrorMessage = ({ description, onCtaClick }: { description?: ReactNode; onCtaClick: () => void }) => (
  <div className="PopupErrorMessage" role="alert">
    <Icon name="error-alert" />
    <div className="description">{description}</div>
    <AnchorButton onClickFn={onCtaClick}>Try again</AnchorButton>
  </div>
);

export const PopupEmptyElementListPlaceholder = ({
  img,
  tip,
  className,
  children,
}: BlockProps & { img?: ReactNode; tip?: ReactNode }) => (
  <div className={classNames('PopupEmptyElementListPlaceholder', className, { 'has-children': !!children })}>
    {img}
    <p className="tip">{tip}</p>
    {children}
  </div>
);
