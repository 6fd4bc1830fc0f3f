import { Icon } from '../../../components/icons/Icon.tsx';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { getIsPresentationMode } from '../../../workspace/presentation/presentationSelector.ts';
import { DownloadButton } from '../../attachments/DownloadButton.tsx';
import { DownloadOpenLinkInBrowserButton } from '../../attachments/DownloadOpenLinkInBrowserButton.tsx';
import { getShowDownloadOption } from '../../file/fileElementUtils.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { getImageDownload } from './imageModalUtils.ts';
import { ModalToolbarButton } from './ModalToolbarButton.tsx';

type ViewToolbarProps = Pick<ElementModalViewProps, 'element' | 'elementId'> & {
  /** Without them the image can only be looked at. */
  onCrop?: () => void;
  onDraw?: () => void;
};

export function ImageModalViewToolbar({ element, elementId, onCrop, onDraw }: ViewToolbarProps) {
  const mayDownload = useAppSelector((state) => getShowDownloadOption(state, elementId));
  const isPresenting = useAppSelector(getIsPresentationMode);
  const download = mayDownload && getImageDownload(element);

  return (
    <div className="ModalToolbar ImageModalToolbar ImageModalViewToolbar image-primary-tools">
      {download && !isPresenting && (
        <DownloadButton {...download}>
          <span className="ModalToolbarButton ModalToolbarDownloadButton">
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

export const ImageModalUploadToolbar = ({ isEdited }: { isEdited: boolean }) => (
  <div className="ModalToolbar ImageModalUploadToolbar">{isEdited ? 'Saving changes...' : 'Uploading image...'}</div>
);
