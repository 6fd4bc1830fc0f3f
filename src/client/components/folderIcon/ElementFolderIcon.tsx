import { classNames } from '../../utils/classNames.ts';
import { ElementPicture, type ElementPictureProps } from '../icons/ElementPicture.tsx';
import { FolderIcon } from './FolderIcon.tsx';

export const ElementFolderIcon = ({ gridSize, className, ...props }: ElementPictureProps & { gridSize: number }) => (
  <ElementPicture
    {...props}
    className={classNames('ElementFolderIcon', className)}
    picture={<FolderIcon gridSize={gridSize} />}
  />
);
