import { type MouseEvent, type ReactNode, useId, useState } from 'react';
import { getFileSizeComparisonString } from '#common/files/fileSizeUtils.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { toSafeHref } from '../../components/buttons/safeHref.ts';
import { ProgressBar } from '../../components/loaders/ProgressBar.tsx';
import { registerDownloadSource } from '../../hybridApp/registerDownloadSource.ts';
import { classNames } from '../../utils/classNames.ts';
import { useStalledBoolean } from '../../utils/react/useStalledBoolean.ts';
import { trackAttachmentDownload } from './attachmentsService.ts';
import { type DownloadProgress, downloadFile } from './downloadFile.ts';
import './DownloadButton.scss';

const MIN_PROGRESS_TIME = 1500;
const NO_PROGRESS: DownloadProgress = { loaded: 0, total: 0 };

const Downloading = ({ loaded, total }: DownloadProgress) => (
  <span className="downloading">
    <ProgressBar barbershop animate percentageComplete={total ? (loaded / total) * 100 : undefined} />
    {total > 0 && <span className="progress-message">{getFileSizeComparisonString(loaded, total, true)}</span>}
  </span>
);

type DownloadButtonProps = {
  url: string;
  filename?: string;
  onDownloadStart?: () => void;
  /** Called at the end of the download, also after a failure. */
  onDownloadEnd?: () => void;
  className?: string;
  children?: ReactNode;
};

export function DownloadButton(props: DownloadButtonProps) {
  const { url, filename = 'download', onDownloadStart, onDownloadEnd, className, children } = props;
  const [status, setStatus] = useState<'idle' | 'downloading' | 'failed'>('idle');
  const [progress, setProgress] = useState(NO_PROGRESS);
  const showsProgress = useStalledBoolean(status === 'downloading', MIN_PROGRESS_TIME) && status !== 'failed';
  const id = useId();
  const href = toSafeHref(url);

  async function handleClick(event: MouseEvent) {
    event.preventDefault();
    event.stopPropagation();
    if (!href) return;

    void trackAttachmentDownload({ url });
    setProgress(NO_PROGRESS);
    setStatus('downloading');
    registerDownloadSource(`[id="${id}"]`);
    onDownloadStart?.();
    try {
      await downloadFile(href, filename, setProgress);
      setStatus('idle');
    } catch (error) {
      manuallyReportError({ errorMessage: 'Download failed', error });
      setStatus('failed');
    }
    onDownloadEnd?.();
  }

  return (
    <span id={id} className={classNames('DownloadButton', className)}>
      {showsProgress ? (
        <Downloading {...progress} />
      ) : (
        <a className="download-button" href={href} onClick={handleClick}>
          {children}
        </a>
      )}
      {status === 'failed' && (
        <span className="download-failure" role="alert">
          The download failed.
        </span>
      )}
    </span>
  );
}
