import { useState } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getCaption, getImage, getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { DEFAULT_PLACEHOLDER_SIZE } from '#common/images/imageConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { analyticsEvent } from '../../../analytics/analyticsGateway.ts';
import { DownloadButton } from '../../../components/buttons/DownloadButton.tsx';
import { DownloadOpenLinkInBrowserButton } from '../../../components/buttons/DownloadOpenLinkInBrowserButton.tsx';
import { Caption } from '../../../components/caption/Caption.tsx';
import { Icon } from '../../../components/icons/Icon.tsx';
import { ElementImage } from '../../../components/images/ElementImage.tsx';
import { ModalCloseButton } from '../../../components/modal/ModalCloseButton.tsx';
import { lazyView } from '../../../routing/lazyView.tsx';
import { getLocationQuery } from '../../../routing/routingSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { getIsPresentationMode } from '../../../workspace/presentation/presentationSelector.ts';
import { getAttachment } from '../../attachments/attachmentsSelector.ts';
import { useAttachment } from '../../attachments/useAttachment.ts';
import { useFrameWidth } from '../../drawing/drawingEditor/useFrameWidth.ts';
import { getShowDownloadOption } from '../../file/fileElementUtils.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { getProjectedCaptionHeight } from '../../modal/elementModalUtils.ts';
import { LoadableImageDrawing } from '../drawing/LoadableImageDrawing.tsx';
import { ImageUploadProgress } from '../Image.tsx';
import { saveCrop } from './cropActions.ts';
import type { ImageEditorData } from './cropGeometry.ts';
import { ImageCropEditor } from './ImageCropEditor.tsx';
import { ImageModalNavigation } from './ImageModalNavigation.tsx';
import { getImageDownload, getOriginalImage } from './imageModalUtils.ts';
import { ModalToolbarButton } from './ModalToolbarButton.tsx';
import './ImageModal.scss';

type ImageModalProps = ElementModalViewProps & { element: ImQVElement };
type Mode = 'VIEW' | 'CROP' | 'DRAW' | 'UPLOAD';

const ImageDrawingEditor = lazyView(async () => (await import('../drawing/ImageDrawingEditor.tsx')).ImageDrawingEditor);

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
  const widthPx = Math.min(size.width, useFrameWidth(size, captionHeight));

  return (
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the toolbar has a button for it */}
      <div className="image-container" style={{ width: widthPx }} onDoubleClick={onDraw}>
        <ElementImage
          key={elementId}
          {...{ element, attachment, onAttachmentReplaced, widthPx }}
          imageType={IMAGE_TYPES.ELEMENT}
          showBrokenIconOnError
        />
        <LoadableImageDrawing element={element} />
        <ImageUploadProgress attachment={attachment} />
      </div>
      <Caption {...{ element, elementId }} captionVisible={captionHeight > 0} />
    </>
  );
}

function ImageModalViewToolbar({
  element,
  elementId,
  onCrop,
  onDraw,
}: ImageModalProps & { onCrop?: () => void; onDraw?: () => void }) {
  const mayDownload = useAppSelector((state) => getShowDownloadOption(state, elementId));
  const isPresenting = useAppSelector(getIsPresentationMode);
  const download = mayDownload && getImageDownload(getImage(element));

  return (
    <div className="ModalToolbar">
      {download && !isPresenting && (
        <DownloadButton {...download}>
          <span className="ModalToolbarButton">
            <Icon name="modal-toolbar-download" />
            Download
          </span>
        </DownloadButton>
      )}
      {download && (
        <DownloadOpenLinkInBrowserButton className="ModalToolbarButton" url={download.url}>
          <Icon name="modal-toolbar-open-new-tab" />
          New tab
        </DownloadOpenLinkInBrowserButton>
      )}
      {onDraw && <ModalToolbarButton icon="modal-toolbar-draw" label="Draw" onClick={onDraw} />}
      {onCrop && !isPresenting && <ModalToolbarButton icon="modal-toolbar-crop" label="Crop/rotate" onClick={onCrop} />}
    </div>
  );
}

function ImageModalContent(props: ImageModalProps) {
  const { element, elementId, isEditable, isPreview, close } = props;
  const dispatch = useAppDispatch();
  const startsCropping = useAppSelector((state) => 'editing-image' in getLocationQuery(state));
  const startsDrawing = useAppSelector((state) => 'editing-drawing' in getLocationQuery(state));
  const [mode, setMode] = useState<Mode>((startsCropping && 'CROP') || (startsDrawing && 'DRAW') || 'VIEW');
  const isUploading = useAppSelector((state) => getAttachment(state, elementId)?.isUploading);
  const isBusy = mode === 'UPLOAD' || isUploading;

  const original = getOriginalImage(element);
  const { width, height } = original ?? {};
  const croppable = isEditable && !isPreview && width && height ? { ...original, width, height } : undefined;

  if (mode === 'DRAW' && croppable) {
    return <ImageDrawingEditor key={elementId} {...{ element, elementId }} onClose={() => setMode('VIEW')} />;
  }

  if (mode === 'CROP' && croppable) {
    const handleSave = async (crop: ImageEditorData) => {
      setMode('UPLOAD');
      await dispatch(saveCrop(element, croppable, crop));
      analyticsEvent('edited-image');
      setMode('VIEW');
    };
    return (
      <ImageCropEditor element={element} picture={croppable} onSave={handleSave} onCancel={() => setMode('VIEW')} />
    );
  }

  return (
    <>
      <ImageModalViewModeContent {...props} onDraw={isBusy ? undefined : croppable && (() => setMode('DRAW'))} />
      {isBusy ? (
        <div className="ModalToolbar">{mode === 'UPLOAD' ? 'Saving changes...' : 'Uploading image...'}</div>
      ) : (
        <ImageModalViewToolbar
          {...props}
          onCrop={croppable && (() => setMode('CROP'))}
          onDraw={croppable && (() => setMode('DRAW'))}
        />
      )}
      {mode !== 'UPLOAD' && !isPreview && <ImageModalNavigation elementId={elementId} />}
      <ModalCloseButton close={close} />
    </>
  );
}

export const ImageModal = ({ element, ...props }: ElementModalViewProps) =>
  element && (
    <div className="ImageModal">
      <ImageModalContent {...props} element={element} />
    </div>
  );
