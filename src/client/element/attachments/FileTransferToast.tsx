import { sumBy } from 'es-toolkit';
import { useState } from 'react';
import { getFileSizeComparisonString } from '#common/files/fileSizeUtils.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { ProgressBar } from '../../components/loaders/ProgressBar.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';
import { selectHasSocketLostConnection } from '../../utils/socket/socketConnectionSelector.ts';
import { getAttachments, hasUploads } from './attachmentsSelector.ts';
import './FileTransferToast.scss';

/** The running uploads; after the end, those of the moment before, so that the text stays as the toast goes. */
function useShownUploads() {
  const attachments = useAppSelector(getAttachments);
  const isUploading = useAppSelector(hasUploads);
  const [shown, setShown] = useState(attachments);
  if (isUploading && shown !== attachments) setShown(attachments);
  return [...shown.values()].filter((transfer) => transfer.isUploading);
}

function getActivity(isOffline: boolean, isServiceFull: boolean) {
  if (isOffline) return 'Waiting for a connection to upload';
  return isServiceFull ? 'Waiting for room on the server to upload' : 'Uploading';
}

export function FileTransferToast() {
  const uploads = useShownUploads();
  const isOffline = useAppSelector(selectHasSocketLostConnection);
  const isUnkept = uploads.some((upload) => upload.isKept === false);
  // An outage may last for hours, and the toast lies over the board. It comes back with the next file.
  const [dismissedCount, setDismissedCount] = useState(0);
  const hiddenCount = isOffline ? Math.min(dismissedCount, uploads.length) : 0;
  if (hiddenCount !== dismissedCount) setDismissedCount(hiddenCount);
  if (uploads.length === 0 || (uploads.length === hiddenCount && !isUnkept)) return null;

  const isServiceFull = uploads.some((upload) => upload.isServiceFull);
  const total = sumBy(uploads, (upload) => upload.total ?? 0);
  const loaded = sumBy(uploads, (upload) => upload.loaded ?? 0);

  return (
    <Toast className="FileTransferToast" role="status">
      {!isOffline && <ProgressBar percentageComplete={total ? (loaded / total) * 100 : undefined} />}
      <span>
        {getActivity(isOffline, isServiceFull)} {uploads.length} {pluralise('file', uploads.length)}
        {isUnkept && '. This device has no room left: keep this page open'}
      </span>
      {isOffline ? (
        !isUnkept && <ToastDismissButton onClick={() => setDismissedCount(uploads.length)} />
      ) : (
        <span className="ProgressSize">{getFileSizeComparisonString(loaded, total)}</span>
      )}
    </Toast>
  );
}
