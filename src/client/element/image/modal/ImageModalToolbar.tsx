import type { MouseEvent } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getIsPresentationMode } from '#client/workspace/presentation/presentationSelector.ts';
import { DownloadButton } from '../../attachments/DownloadButton.tsx';
import { DownloadOpenLinkInBrowserButton } from '../../attachments/DownloadOpenLinkInBrowserButton.tsx';
import { getShowDownloadOption } from '../../file/fileElementUtils.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { getImageDownload } from './imageModalUtils.ts';
import { ModalToolbar } from './ModalToolbar.tsx';
import { ModalToolbarButton } from './ModalToolbarButton.tsx';

type ViewToolbarProps = Pick<ElementModalViewProps, 'element' | 'elementId'> & {
  /** The functions that change the image. Without them it can only be looked at. */
  onCrop?: () => void;
  onDraw?: () => void;
};

/** The second of two quick clicks was meant for what has just made room for this toolbar, such as "Save". */
const unlessRepeated = (act: () => void) => (event: MouseEvent) => {
  if (event.detail <= 1) act();
};

export function ImageModalViewToolbar({ element, elementId, onCrop, onDraw }: ViewToolbarProps) {
  const mayDownload = useAppSelector((state) => getShowDownloadOption(state, elementId));
  const isPresenting = useAppSelector(getIsPresentationMode);
  const download = mayDownload && getImageDownload(element);

  return (
    <ModalToolbar
      className="ImageModalToolbar ImageModalViewToolbar image-primary-tools"
      isPresentationMode={isPresenting}
    >
      {download && !isPresenting && (
        <DownloadButton {...download}>
          <span className="ModalToolbarButton ModalToolbarDownloadButton">
            <span className="button-contents">
              <Icon name="modal-toolbar-download" />
              Download
            </span>
          </span>
        </DownloadButton>
      )}
      {download && (
        <DownloadOpenLinkInBrowserButton className="ModalToolbarButton" url={download.url}>
          <span className="button-contents">
            <Icon name="modal-toolbar-open-new-tab" />
            New tab
          </span>
        </DownloadOpenLinkInBrowserButton>
      )}
      {onDraw && <ModalToolbarButton icon="modal-toolbar-draw" label="Draw" onClick={unlessRepeated(onDraw)} />}
      {onCrop && !isPresenting && (
        <ModalToolbarButton icon="modal-toolbar-crop" label="Crop/rotate" onClick={unlessRepeated(onCrop)} />
      )}
    </ModalToolbar>
  );
}

export const ImageModalUploadToolbar = ({ isEdited }: { isEdited: boolean }) => (
  <ModalToolbar className="ImageModalUploadToolbar" isSecondary>
    {isEdited ? 'Saving changes...' : 'Uploading image...'}
  </ModalToolbar>
);
