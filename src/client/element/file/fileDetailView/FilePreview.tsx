import { FileIcon } from '#client/components/fileIcon/FileIcon.tsx';
import { ElementImage } from '#client/components/images/ElementImage.tsx';
import { getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { fileGetMediaPlayerType, fileIsShowingFilePreview, getIsAudioOnly } from '#common/files/filePreviewUtils.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { useAttachment } from '../../attachments/useAttachment.ts';
import { ImageDropTarget } from '../../image/ImageDropTarget.tsx';
import { FileMediaPlayer } from '../../mediaPlayer/FileMediaPlayer.tsx';
import { getFileUrl } from '../fileElementUtils.ts';
import type { FileDetailProps } from './FileDetailViewContent.tsx';

const FilePreviewUnavailable = ({ element, fileData }: FileDetailProps) => (
  <div className="FilePreviewUnavailable">
    <FileIcon fileType={fileData.type} iconStyle="large" audioOnly={getIsAudioOnly(element)} />
    No preview available
  </div>
);

function FilePreviewImage({ element, elementId, widthPx, gridSize, isResizing, isModalView }: FileDetailProps) {
  return (
    <ElementImage
      {...{ element, widthPx, gridSize }}
      {...useAttachment(elementId)}
      imageType={IMAGE_TYPES.FILE}
      cropToGrid={!isResizing && !isModalView}
      showBrokenIconOnError
    />
  );
}

/** The player of an enlarged file has a position of its own. */
function getPlayerId({ elementId, isModalView, isFocusedForegroundElement }: FileDetailProps) {
  if (isFocusedForegroundElement) return `${elementId}-focus`;
  return isModalView ? `${elementId}-modal` : elementId;
}

function FilePreview(props: FileDetailProps) {
  const { element, elementId, fileData, isModalView } = props;
  const playerType = fileGetMediaPlayerType(element);
  const image = getImage(element);

  if (playerType) {
    const isInteractive = Boolean(isModalView || props.elementEvents);
    const playerId = getPlayerId(props);
    const sources = { url: getFileUrl(element), picture: image?.large };
    const player = { element, elementId, playerId, playerType, isInteractive };
    return <FileMediaPlayer key={fileData.url} {...player} {...sources} />;
  }
  return image && !image.hasError ? <FilePreviewImage {...props} /> : <FilePreviewUnavailable {...props} />;
}

/** A picture that rests on the preview takes its place. */
export const FilePreviewWithImageHover = (props: FileDetailProps) =>
  (props.isModalView || fileIsShowingFilePreview(props.element)) && (
    <div className="FilePreview">
      <ImageDropTarget
        {...props}
        className="FilePreviewImage"
        replaceText={fileGetMediaPlayerType(props.element) && 'Replace preview'}
      >
        <FilePreview {...props} />
      </ImageDropTarget>
    </div>
  );
