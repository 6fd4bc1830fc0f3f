import { SECOND } from '#common/utils/timeUtil.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useStalledBoolean } from '../../utils/react/useStalledBoolean.ts';
import { hasUploads } from './attachmentsSelector.ts';

const FileTransferToast = lazyView(() => import('./FileTransferToast.tsx'), 'FileTransferToast');
const FileUploadWindowCloseBlocker = lazyView(
  () => import('./FileUploadWindowCloseBlocker.ts'),
  'FileUploadWindowCloseBlocker',
);

export function UploadManager() {
  const isUploading = useAppSelector(hasUploads);
  const showsToast = useStalledBoolean(isUploading, 0, SECOND);

  return (
    <>
      {isUploading && <FileUploadWindowCloseBlocker />}
      {showsToast && <FileTransferToast />}
    </>
  );
}
