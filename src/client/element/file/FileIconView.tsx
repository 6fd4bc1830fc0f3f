import type { ElementFile } from '#common/elements/elementModel.ts';
import { getColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIsAudioOnly } from '#common/files/filePreviewUtils.ts';
import { getFileSizeForDisplay } from '#common/files/fileSizeUtils.ts';
import { lookupTypeDefinition } from '#common/files/fileTypeUtils.ts';
import { ColorBar } from '../../components/colors/ColorBar.tsx';
import { IconView } from '../../components/displayMode/IconView.tsx';
import { FileIcon } from '../../components/fileIcon/FileIcon.tsx';
import { getPaperIconGridSize } from '../../components/paperIcon/ElementPaperIcon.tsx';
import { PaperIcon } from '../../components/paperIcon/PaperIcon.tsx';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import type { AttachmentTransfer } from '../attachments/attachmentsReducer.ts';
import { getMissingFilename, MissingUploadNote } from '../attachments/MissingUpload.tsx';
import { MediaTitle } from '../MediaTitle.tsx';
import { getColorCssValue } from '../utils/elementColorStyleUtils.ts';
import { elementClassNames } from '../utils/elementUtil.ts';
import { FileUploadProgress, isFileInProgress } from './FileUploadProgress.tsx';
import type { FileViewProps } from './fileViewTypes.ts';
import './FileIconView.scss';

type FileIconViewProps = FileViewProps & { fileData?: ElementFile; attachment?: AttachmentTransfer };

function FileState({ fileData, attachment, ...props }: FileIconViewProps) {
  if (!fileData) return <MissingUploadNote {...props} />;
  if (isFileInProgress(props.element, attachment)) return <FileUploadProgress attachment={attachment} compact />;
  return getFileSizeForDisplay(fileData.size);
}

export function FileIconView(props: FileIconViewProps) {
  const { element, elementId, elementEvents, fileData } = props;
  const filename = fileData?.filename ?? getMissingFilename(element);
  const color = getColor(element);

  return (
    <IconView
      id={elementEvents && getDomElementId(elementId)}
      className={elementClassNames('File FileIconView', props)}
      {...elementEvents}
      iconElement={
        <>
          <PaperIcon gridSize={props.gridSize} {...getPaperIconGridSize({})} />
          <FileIcon
            fileType={fileData?.type ?? lookupTypeDefinition(filename).type}
            iconStyle="large"
            audioOnly={getIsAudioOnly(element)}
          />
          {(props.isSelected || getColorCssValue(color) !== null) && (
            <ColorBar colorName={color} isSelected={props.isSelected} />
          )}
        </>
      }
      titleElement={<MediaTitle {...props} initialValue={filename} />}
      secondaryElement={<FileState {...props} />}
    />
  );
}
