import { type ReactNode, useContext } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { IMAGE_WIDTH_MAX } from '#common/images/imageConstants.ts';
import type { Size } from '#common/maths/geometry/geometryTypes.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { getPaddingForAspectRatio } from '../../components/images/aspectRatioUtils.ts';
import { getAttachmentUploadProgress } from '../../components/images/attachmentUtils.ts';
import { ElementImage } from '../../components/images/ElementImage.tsx';
import { ProgressBar } from '../../components/loaders/ProgressBar.tsx';
import { lazyView } from '../../routing/lazyView.tsx';
import type { AttachmentTransfer } from '../attachments/attachmentsReducer.ts';
import { MissingUpload } from '../attachments/MissingUpload.tsx';
import { useAttachment } from '../attachments/useAttachment.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { SheetReactions } from '../reactions/SheetReactions.tsx';
import { getElementCardCropInset, getElementCardRenderedWidthPx } from '../utils/elementUtil.ts';
import { LoadableImageDrawing } from './drawing/LoadableImageDrawing.tsx';
import { ImageDropTarget } from './ImageDropTarget.tsx';
import {
  getHasImageToShow,
  getImageDescription,
  getIsTransparent,
  getShownAspectRatio,
  getStandInFile,
  getUploadSize,
} from './imageElementUtils.ts';
import { LargestImageContext } from './largestImage.ts';
import './Image.scss';

/** With the view's props alone, the image is read-only. */
type ImageProps = ElementViewProps &
  Partial<ElementContainerProps> & { tempSize?: { width: number }; tempMediaSize?: Size; children?: ReactNode };

export const ImageUploadProgress = ({ attachment }: { attachment?: AttachmentTransfer }) =>
  attachment?.isUploading && (
    <div className="ImageUploadProgress uploading">
      <ProgressBar barbershop animate percentageComplete={getAttachmentUploadProgress(attachment)} />
    </div>
  );

const FileDetails = lazyView(() => import('../file/fileDetailView/FileDetailViewContent.tsx'), 'FileDetailViewContent');

/** The height in grid units from which reactions are shown: a lower picture would vanish behind them. */
const MIN_HEIGHT_FOR_REACTIONS = 5;

function hasRoomForReactions(props: ImageProps) {
  const hasPicture = getImage(props.element) && !getStandInFile(props.element);
  const ratio = hasPicture && getShownAspectRatio(props.element);
  return !!ratio && getElementCardRenderedWidthPx(props) / ratio > MIN_HEIGHT_FOR_REACTIONS * props.gridSize;
}

function ImageRenderer(props: ImageProps & { transparent: boolean }) {
  const { element, elementId, gridSize, tempMediaSize } = props;
  const { attachment, onAttachmentReplaced } = useAttachment(elementId);
  const isLargest = useContext(LargestImageContext);
  const keepsProportions = getContentField(element, 'showFullAspectRatio') || props.isResizing || props.transparent;
  const frame = {
    gridSize,
    widthPx: getElementCardRenderedWidthPx(props),
    cropToGrid: !keepsProportions,
    cropInset: getElementCardCropInset(props.inList),
  };

  const file = getStandInFile(element);
  if (file && !attachment?.isUploading)
    return <FileDetails {...props} fileData={file} widthPx={frame.widthPx} showsPreview={false} isEditable={false} />;

  return (
    <div className="ImageRenderer">
      {getHasImageToShow({ element, attachment }) ? (
        <ElementImage
          {...{ element, attachment, onAttachmentReplaced, ...frame }}
          minCopyWidth={isLargest ? IMAGE_WIDTH_MAX : 0}
          imageType={IMAGE_TYPES.ELEMENT}
          alt={getImageDescription(element)}
          mediaDetails={tempMediaSize}
          showBrokenIconOnError
        />
      ) : (
        <div
          className="placeholder"
          style={{ paddingBottom: getPaddingForAspectRatio({ ...frame, forcedSize: getUploadSize(element) }) }}
        >
          {!attachment && <MissingUpload {...props} />}
        </div>
      )}
      <LoadableImageDrawing element={element} tempMediaSize={tempMediaSize} />
      <ImageUploadProgress attachment={attachment} />
      {hasRoomForReactions(props) && <SheetReactions {...props} />}
    </div>
  );
}

/** Whether the picture has no paper of its own behind it. */
export const isSeeThrough = (element: ImQVElement, attachment?: AttachmentTransfer) =>
  getIsTransparent({ element, attachment }) && !getContentField(element, 'showBackground');

export function Image({ children, ...props }: ImageProps) {
  const { element, elementId } = props;
  const transparent = isSeeThrough(element, useAttachment(elementId).attachment);

  return (
    <ElementSheet {...props} baseClass="Image" transparent={transparent} hasInnerReactions={hasRoomForReactions(props)}>
      <ImageDropTarget {...props}>
        <ImageRenderer {...props} transparent={transparent} />
      </ImageDropTarget>
      <Caption {...props} />
      {children}
    </ElementSheet>
  );
}
