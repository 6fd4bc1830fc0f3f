import { sumBy } from 'es-toolkit';
import { useState } from 'react';
import { getFileSizeComparisonString } from '#common/files/fileSizeUtils.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { ProgressBar } from '../../components/loaders/ProgressBar.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { Toast } from '../../structural/toast/Toast.tsx';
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

export function FileTransferToast() {
  const uploads = useShownUploads();
  const isOffline = useAppSelector(selectHasSocketLostConnection);
  if (uploads.length === 0) return null;

  const total = sumBy(uploads, (upload) => upload.total ?? 0);
  const loaded = sumBy(uploads, (upload) => upload.loaded ?? 0);

  return (
    <Toast className="FileTransferToast" role="status">
      <ProgressBar percentageComplete={total ? (loaded / total) * 100 : undefined} />
      <span>
        {isOffline ? 'Waiting for a connection to upload' : 'Uploading'} {uploads.length}{' '}
        {pluralise('file', uploads.length)}
      </span>
      {!isOffline && <span className="ProgressSize">{getFileSizeComparisonString(loaded, total)}</span>}
    </Toast>
  );
}
