import { SECOND } from '#common/utils/timeUtil.ts';
import { useCloseBlocker } from '../../app/useCloseBlocker.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useStalledBoolean } from '../../utils/react/useStalledBoolean.ts';
import { hasUploads, hasUploadsAtRisk } from './attachmentsSelector.ts';
import { FileTransferToast } from './FileTransferToast.tsx';
import { useUploadRecovery } from './useUploadRecovery.ts';

const CLOSE_MESSAGE = { title: 'In-progress uploads', message: 'In-progress uploads will be lost if you quit' };

export function UploadManager() {
  const isUploading = useAppSelector(hasUploads);
  const showsToast = useStalledBoolean(isUploading, 0, SECOND);
  useCloseBlocker(useAppSelector(hasUploadsAtRisk) ? CLOSE_MESSAGE : undefined);
  useUploadRecovery();
  return showsToast && <FileTransferToast />;
}
