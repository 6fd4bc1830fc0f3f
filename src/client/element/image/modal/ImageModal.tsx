import { useState } from 'react';
import { analyticsEvent } from '#client/analytics/analyticsGateway.ts';
import { Caption } from '#client/components/caption/Caption.tsx';
import { ElementImage } from '#client/components/images/ElementImage.tsx';
import { ModalCloseButton } from '#client/components/modal/ModalCloseButton.tsx';
import { lazyView } from '#client/routing/lazyView.tsx';
import { getLocationQuery } from '#client/routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useReadingZoom } from '#client/workspace/touchGestures/pageZoom.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getCaption, getImage, getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { DEFAULT_PLACEHOLDER_SIZE } from '#common/images/imageConstants.ts';
import { getOriginalImage, type ImageEditorData } from '#common/images/imageEdits.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { getAttachment } from '../../attachments/attachmentsSelector.ts';
import { useAttachment } from '../../attachments/useAttachment.ts';
import { useFrameWidth } from '../../drawing/drawingEditor/useFrameWidth.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { getProjectedCaptionHeight } from '../../modal/elementModalUtils.ts';
import { LoadableImageDrawing, loadImageDrawingEditor } from '../drawing/LoadableImageDrawing.tsx';
import { ImageUploadProgress, isSeeThrough } from '../Image.tsx';
import { saveCrop } from './cropActions.ts';
import { ImageCropEditor } from './ImageCropEditor.tsx';
import { ImageModalNavigation } from './ImageModalNavigation.tsx';
import { ImageModalUploadToolbar, ImageModalViewToolbar } from './ImageModalToolbar.tsx';
import { useUndoKeys } from './useUndoKeys.ts';
import './ImageModal.scss';

type ImageModalProps = ElementModalViewProps & { element: ImQVElement };

const IMAGE_MODAL_MODES = { VIEW: 'VIEW', UPLOAD: 'UPLOAD', DRAW: 'DRAW', CROP: 'CROP' } as const;
type Mode = keyof typeof IMAGE_MODAL_MODES;
const { VIEW, UPLOAD, DRAW, CROP } = IMAGE_MODAL_MODES;

const ImageDrawingEditor = lazyView(loadImageDrawingEditor, 'ImageDrawingEditor');

function ImageModalViewModeContent({
  element,
  elementId,
  gridSize,
  onDraw,
}: ImageModalProps & { onDraw?: () => void }) {
  const { attachment, onAttachmentReplaced } = useAttachment(elementId);
  const { width, height } = attachment?.data ?? getImage(element) ?? {};
  const size = width && height ? { width, height } : DEFAULT_PLACEHOLDER_SIZE;
  const captionHeight = getShowCaption(element) ? getProjectedCaptionHeight(getCaption(element), gridSize) : 0;
  useReadingZoom();
  const widthPx = Math.min(size.width, useFrameWidth(size, captionHeight));

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the toolbar has a button for it */}
      <div
        className={classNames('ImageModalViewModeContent image-modal-content image-container image-wrapper', {
          'see-through': isSeeThrough(element, attachment),
        })}
        style={{ width: widthPx }}
        onDoubleClick={onDraw}
      >
        <ElementImage
          key={elementId}
          {...{ element, attachment, onAttachmentReplaced, widthPx }}
          imageType={IMAGE_TYPES.ELEMENT}
          mediaDetails={size}
          showBrokenIconOnError
        />
        <LoadableImageDrawing element={element} tempMediaSize={size} />
        <ImageUploadProgress attachment={attachment} />
      </div>
      <Caption {...{ element, elementId }} captionVisible={captionHeight > 0} />
    </>
  );
}

function ImageModalModeSwitch(props: ImageModalProps) {
  const { element, elementId, isEditable, isPreview, close } = props;
  const dispatch = useAppDispatch();
  const startsCropping = useAppSelector((state) => 'editing-image' in getLocationQuery(state));
  const startsDrawing = useAppSelector((state) => 'editing-drawing' in getLocationQuery(state));
  const [mode, setMode] = useState<Mode>((startsCropping && CROP) || (startsDrawing && DRAW) || VIEW);
  const isUploading = useAppSelector((state) => getAttachment(state, elementId)?.isUploading);
  const isBusy = mode === UPLOAD || isUploading;
  useUndoKeys(elementId, mode === VIEW && !!isEditable && !isBusy);

  const original = getOriginalImage(element);
  const { width, height } = original ?? {};
  const croppable = isEditable && !isPreview && width && height ? { ...original, width, height } : undefined;

  if (mode === DRAW && croppable) {
    return <ImageDrawingEditor key={elementId} {...{ element, elementId }} onClose={() => setMode(VIEW)} />;
  }

  if (mode === CROP && croppable) {
    const handleSave = async (crop: ImageEditorData) => {
      setMode(UPLOAD);
      await dispatch(saveCrop(element, croppable, crop));
      analyticsEvent('edited-image');
      setMode(VIEW);
    };
    return <ImageCropEditor element={element} picture={croppable} onSave={handleSave} onCancel={() => setMode(VIEW)} />;
  }

  return (
    <>
      <ImageModalViewModeContent {...props} onDraw={isBusy ? undefined : croppable && (() => setMode(DRAW))} />
      {isBusy ? (
        <ImageModalUploadToolbar isEdited={mode === UPLOAD} />
      ) : (
        <ImageModalViewToolbar
          {...props}
          onCrop={croppable && (() => setMode(CROP))}
          onDraw={croppable && (() => setMode(DRAW))}
        />
      )}
      {mode !== UPLOAD && !isPreview && <ImageModalNavigation elementId={elementId} />}
      <ModalCloseButton close={close} />
    </>
  );
}

export const ImageModal = ({ element, ...props }: ElementModalViewProps) =>
  element && (
    <div className="ImageModal">
      <ImageModalModeSwitch {...props} element={element} />
    </div>
  );
