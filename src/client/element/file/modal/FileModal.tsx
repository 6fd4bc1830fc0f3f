import { getFile, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { Caption } from '../../../components/caption/Caption.tsx';
import { ModalCloseButton } from '../../../components/modal/ModalCloseButton.tsx';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { classNames } from '../../../utils/classNames.ts';
import { toStorageUrl } from '../../../utils/storageUrls.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { FileDetailViewContent } from '../fileDetailView/FileDetailViewContent.tsx';
import { getShowDownloadOption } from '../fileElementUtils.ts';
import './FileModal.scss';

/** In grid units, as the style sheet sets it. */
const DETAIL_VIEW_WIDTH = 64;

export function FileModal({ element, elementId, gridSize, close }: ElementModalViewProps) {
  const showDownloadOption = useAppSelector((state) => getShowDownloadOption(state, elementId));
  const file = getFile(element);
  if (!element || !file) return <p className="FileModal unavailable">This file has not been uploaded yet.</p>;

  // Only the files' origin is trusted to serve what cannot run: the frame of a PDF has to do without a sandbox.
  const frameUrl = (file.type === FileType.TEXT || file.type === FileType.PDF) && toStorageUrl(file.url);

  return (
    <div className={classNames('FileModal', frameUrl ? 'native-view' : 'detail-view')}>
      {frameUrl && (
        <iframe
          className="FileModalNativeView"
          title={getTitle(element) || file.filename}
          src={showDownloadOption ? frameUrl : `${frameUrl}#toolbar=0`}
          sandbox={file.type === FileType.PDF ? undefined : ''}
        />
      )}
      <FileDetailViewContent
        {...{ element, elementId, gridSize }}
        fileData={file}
        widthPx={DETAIL_VIEW_WIDTH * gridSize}
        showsPreview={!frameUrl}
        isModalView
      />
      <Caption {...{ element, elementId }} padTop={false} />
      <ModalCloseButton close={close} />
    </div>
  );
}
