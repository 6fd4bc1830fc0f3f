import { classNames } from '../utils/classNames.ts';
import { ElementTitle, type ElementTitleProps } from './ElementTitle.tsx';

const MAX_TITLE_LENGTH = 500;

/** The title of a file or a link. */
export const MediaTitle = ({ className, ...props }: Omit<ElementTitleProps, 'maxLength'>) => (
  <ElementTitle {...props} className={classNames('MediaTitle', className)} maxLength={MAX_TITLE_LENGTH} />
);
