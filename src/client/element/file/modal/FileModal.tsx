import { Caption } from '#client/components/caption/Caption.tsx';
import { ModalCloseButton } from '#client/components/modal/ModalCloseButton.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { toStorageUrl } from '#client/utils/storageUrls.ts';
import { useReadingZoom } from '#client/workspace/touchGestures/pageZoom.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getFile, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import type { ElementModalViewProps } from '../../modal/elementModalDisplayComponentUtils.ts';
import { FileDetailViewContent } from '../fileDetailView/FileDetailViewContent.tsx';
import { getShowDownloadOption } from '../fileElementUtils.ts';
import './FileModal.scss';

/** The width in grid units, as the style sheet sets it. */
const DETAIL_VIEW_WIDTH = 64;

/** Browsers on phones have no viewer for a PDF: they show its first page, as a picture. */
const getFileIsNativeViewable = (fileType: string | undefined) =>
  fileType === FileType.TEXT || (fileType === FileType.PDF && navigator.pdfViewerEnabled !== false);

type NativeViewerProps = { element: MaybeElement; url: string; showDownloadOption: boolean };

function FileRendererNativeViewer({ element, url, showDownloadOption }: NativeViewerProps) {
  const file = getFile(element);
  return (
    <iframe
      className="FileModalNativeView"
      title={getTitle(element) || file?.filename}
      src={showDownloadOption ? url : `${url}#toolbar=0`}
      // A sandbox would switch the browser's viewer off. Only the files' origin is trusted to serve what cannot run.
      sandbox={file?.type === FileType.PDF ? undefined : ''}
    />
  );
}

export function FileModal({ element, elementId, gridSize, close }: ElementModalViewProps) {
  const showDownloadOption = useAppSelector((state) => getShowDownloadOption(state, elementId));
  useReadingZoom();
  const file = getFile(element);
  if (!element || !file) return <p className="FileModal unavailable">This file has not been uploaded yet.</p>;

  const frameUrl = getFileIsNativeViewable(file.type) && toStorageUrl(file.url);

  return (
    <div className={classNames('FileModal', frameUrl ? 'native-view' : 'detail-view')}>
      {frameUrl && <FileRendererNativeViewer {...{ element, showDownloadOption }} url={frameUrl} />}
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
