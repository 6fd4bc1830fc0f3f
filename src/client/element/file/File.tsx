import type { ReactNode } from 'react';
import { isIconViewMode } from '#common/elements/utils/elementDisplayUtils.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getAttachment } from '../attachments/attachmentsSelector.ts';
import { MissingUpload } from '../attachments/MissingUpload.tsx';
import { ElementSheet } from '../ElementSheet.tsx';
import { getElementCardRenderedWidthPx } from '../utils/elementUtil.ts';
import { FileIconView } from './FileIconView.tsx';
import { FileDetailViewContent } from './fileDetailView/FileDetailViewContent.tsx';
import { getFileData } from './fileElementUtils.ts';
import type { FileViewProps } from './fileViewTypes.ts';

export function File({ children, ...props }: FileViewProps & { children?: ReactNode }) {
  const { element, elementId, inList } = props;
  const attachment = useAppSelector((state) => getAttachment(state, elementId));
  const fileData = getFileData({ element, attachment });
  const isIcon = isIconViewMode(element);
  if (isIcon && !inList) return <FileIconView {...props} {...{ fileData, attachment }} />;

  if (!fileData) {
    return (
      <ElementSheet {...props} baseClass="File FileContainer">
        <MissingUpload {...props} />
      </ElementSheet>
    );
  }

  // In a list an icon is shown as a row: the card without what stands above and below its details.
  return (
    <ElementSheet {...props} baseClass="File FileContainer">
      <FileDetailViewContent
        {...props}
        {...{ fileData, attachment }}
        showsPreview={!isIcon}
        widthPx={getElementCardRenderedWidthPx(props)}
      />
      {!isIcon && <Caption {...props} padTop={false} />}
      {children}
    </ElementSheet>
  );
}
