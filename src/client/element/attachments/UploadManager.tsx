import { SECOND } from '#common/utils/timeUtil.ts';
import { useCloseBlocker } from '../../app/useCloseBlocker.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useStalledBoolean } from '../../utils/react/useStalledBoolean.ts';
import { hasUploads, hasUploadsAtRisk } from './attachmentsSelector.ts';
import { useUploadRecovery } from './useUploadRecovery.ts';

const FileTransferToast = lazyView(() => import('./FileTransferToast.tsx'), 'FileTransferToast');

const CLOSE_MESSAGE = { title: 'In-progress uploads', message: 'In-progress uploads will be lost if you quit' };

export function UploadManager() {
  const isUploading = useAppSelector(hasUploads);
  const showsToast = useStalledBoolean(isUploading, 0, SECOND);
  useCloseBlocker(useAppSelector(hasUploadsAtRisk) ? CLOSE_MESSAGE : undefined);
  useUploadRecovery();
  return showsToast && <FileTransferToast />;
}
