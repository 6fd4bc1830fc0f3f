import { DetailView } from '#client/components/displayMode/DetailView.tsx';
import { FileIcon } from '#client/components/fileIcon/FileIcon.tsx';
import type { ElementFile } from '#common/elements/elementModel.ts';
import { getIsAudioOnly } from '#common/files/filePreviewUtils.ts';
import type { AttachmentTransfer } from '../../attachments/attachmentsReducer.ts';
import { MediaTitle } from '../../MediaTitle.tsx';
import { FileUploadProgress, isFileInProgress } from '../FileUploadProgress.tsx';
import type { FileViewProps } from '../fileViewTypes.ts';
import { FilePreviewWithImageHover } from './FilePreview.tsx';
import { FileSecondaryDetails } from './FileSecondaryDetails.tsx';
import './FileDetailViewContent.scss';

export type FileDetailProps = Pick<FileViewProps, 'element' | 'elementId' | 'gridSize'> &
  Partial<FileViewProps> & {
    fileData: ElementFile;
    attachment?: AttachmentTransfer;
    widthPx: number;
    showsPreview: boolean;
    /** Whether the modal shows the file. Its preview area is always drawn, if only to say that there is no preview. */
    isModalView?: boolean;
  };

export function FileDetailViewContent(props: FileDetailProps) {
  const { element, fileData, attachment } = props;

  return (
    <DetailView
      className="FileDetailViewContent"
      previewElement={props.showsPreview && <FilePreviewWithImageHover {...props} />}
      iconElement={<FileIcon fileType={fileData.type} audioOnly={getIsAudioOnly(element)} />}
      titleElement={<MediaTitle {...props} initialValue={fileData.filename} />}
      secondaryElement={
        isFileInProgress(element, attachment) ? (
          <FileUploadProgress attachment={attachment} />
        ) : (
          <FileSecondaryDetails {...props} />
        )
      }
    />
  );
}
