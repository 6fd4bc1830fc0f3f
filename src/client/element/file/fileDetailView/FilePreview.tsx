import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { fileGetMediaPlayerType, fileIsShowingFilePreview } from '#common/files/filePreviewUtils.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { FileIcon } from '../../../components/fileIcon/FileIcon.tsx';
import { ElementImage } from '../../../components/images/ElementImage.tsx';
import { useAttachment } from '../../attachments/useAttachment.ts';
import { ImageDropTarget } from '../../image/ImageDropTarget.tsx';
import { FileMediaPlayer } from '../mediaPlayer/FileMediaPlayer.tsx';
import type { FileDetailProps } from './FileDetailViewContent.tsx';

function FilePreviewContent(props: FileDetailProps) {
  const { element, elementId, fileData, widthPx, gridSize, isModalView } = props;
  const upload = useAttachment(elementId);
  const playerType = fileGetMediaPlayerType(element);
  const image = getImage(element);

  if (playerType) {
    const isInteractive = Boolean(isModalView || props.elementEvents);
    return <FileMediaPlayer key={fileData.url} {...{ element, elementId, playerType, isInteractive }} />;
  }
  if (!image || image.hasError) {
    return (
      <div className="FilePreviewUnavailable">
        <FileIcon fileType={fileData.type} />
        No preview available
      </div>
    );
  }
  return (
    <ElementImage
      {...{ element, widthPx, gridSize }}
      {...upload}
      imageType={IMAGE_TYPES.FILE}
      cropToGrid={!props.isResizing && !isModalView}
      showBrokenIconOnError
    />
  );
}

export const FilePreview = (props: FileDetailProps) =>
  (props.isModalView || fileIsShowingFilePreview(props.element)) && (
    <div className="FilePreview">
      <ImageDropTarget {...props} replaceText={fileGetMediaPlayerType(props.element) && 'Replace preview'}>
        <FilePreviewContent {...props} />
      </ImageDropTarget>
    </div>
  );
