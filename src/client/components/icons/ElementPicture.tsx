import type { CSSProperties, ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import './ElementPicture.scss';

export type ElementPictureProps = {
  /** With "selected" the picture shows its outline. */
  className?: string;
  style?: CSSProperties;
  children?: ReactNode;
  /** Stands in the middle of the picture. */
  iconElement?: ReactNode;
};

/** What the folder of a board and the paper of a document have around them. */
export const ElementPicture = ({
  picture,
  className,
  style,
  children,
  iconElement,
}: ElementPictureProps & { picture: ReactNode }) => (
  <div className={classNames('ElementPicture', className)} style={style}>
    <div className="drag-preview-shadow" />
    {picture}
    {children}
    {iconElement && <div className="icon">{iconElement}</div>}
  </div>
);
