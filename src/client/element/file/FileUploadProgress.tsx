import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getFile } from '#common/elements/utils/elementPropertyUtils.ts';
import { getFileIsAwaitingPreview } from '#common/files/filePreviewUtils.ts';
import { getFileSizeComparisonString } from '#common/files/fileSizeUtils.ts';
import { getAttachmentUploadProgress } from '../../components/images/attachmentUtils.ts';
import { ProgressBar } from '../../components/loaders/ProgressBar.tsx';
import type { AttachmentTransfer } from '../attachments/attachmentsReducer.ts';
import './FileUploadProgress.scss';

/**
 * Whether the file itself is on its way. An upload beside a stored file is that of a new preview, which shows itself.
 */
export const isFileInProgress = (element: MaybeElement, attachment?: AttachmentTransfer) =>
  getFile(element) ? getFileIsAwaitingPreview(element) : Boolean(attachment?.isUploading);

export function FileUploadProgress({ attachment, compact }: { attachment?: AttachmentTransfer; compact?: boolean }) {
  const { isUploading, loaded = 0, total = 0 } = attachment ?? {};

  return (
    <div className="FileUploadProgress">
      <ProgressBar barbershop animate percentageComplete={getAttachmentUploadProgress(attachment)} />
      {isUploading ? getFileSizeComparisonString(loaded, total, compact) : 'Processing'}
    </div>
  );
}
