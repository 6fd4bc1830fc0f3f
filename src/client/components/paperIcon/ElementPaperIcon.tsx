import { classNames } from '../../utils/classNames.ts';
import { ElementPicture, type ElementPictureProps } from '../icons/ElementPicture.tsx';
import { PaperIcon } from './PaperIcon.tsx';

type PaperPlace = {
  /** The kind of list that the paper stands in, if any. */
  inList?: string | boolean | null;
  documentMode?: boolean;
};

export function getPaperIconGridSize({ inList, documentMode }: PaperPlace) {
  if (documentMode) return { width: 4, height: 5 };
  return inList ? { width: 4.8, height: 6 } : { width: 5.6, height: 7.2 };
}

type ElementPaperIconProps = ElementPictureProps & PaperPlace & { gridSize: number };

export const ElementPaperIcon = ({ gridSize, inList, documentMode, className, ...props }: ElementPaperIconProps) => (
  <ElementPicture
    {...props}
    className={classNames('ElementPaperIcon', className)}
    picture={<PaperIcon gridSize={gridSize} {...getPaperIconGridSize({ inList, documentMode })} />}
  />
);
