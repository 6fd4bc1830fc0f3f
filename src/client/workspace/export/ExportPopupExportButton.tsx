import { type ReactNode, useEffect, useState } from 'react';
import type { FileType } from '#common/files/fileKinds.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { FileIcon } from '../../components/fileIcon/FileIcon.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { registerDownloadSource } from '../../hybridApp/registerDownloadSource.ts';
import { ToastDismissButton } from '../../structural/toast/ToastDismissButton.tsx';
import { useToastContext } from '../../structural/toast/ToastProvider.tsx';
import { NO_CONNECTION_TEXT } from '../../utils/errorUtil.ts';
import { useRetryOnceConnected } from '../../utils/socket/useRetryOnceConnected.ts';
import { getExportErrorText } from './exportActions.ts';
import './ExportPopup.scss';

export const ExportStage = {
  GENERATING: 'Generating',
  WAITING: 'Waiting for its turn',
  DOWNLOADING: 'Downloading',
} as const;

type ExportStage = (typeof ExportStage)[keyof typeof ExportStage];
export type ShowStage = (stage: ExportStage) => void;
export const showWaiting = (showStage: ShowStage) => (isWaiting: boolean) =>
  showStage(isWaiting ? ExportStage.WAITING : ExportStage.GENERATING);

type Progress = ExportStage | 'failed';

type ExportButtonProps = {
  icon: FileType;
  disabled?: boolean;
  /** The button shows its progress until this has settled. */
  onExport: (showStage: ShowStage) => Promise<unknown>;
  children: ReactNode;
};

const FAILURE_SHOWN = 2 * SECOND;
const FAILURE_TOAST = 'export-failure';

/** That there is no connection is no longer true once it is back. */
function ExportFailure({ error, close }: { error: unknown; close: () => void }) {
  const text = getExportErrorText(error);
  useRetryOnceConnected(text === NO_CONNECTION_TEXT, close);
  return (
    <>
      {text}
      <ToastDismissButton onClick={close} />
    </>
  );
}

export function ExportPopupExportButton({ icon, disabled, onExport, children }: ExportButtonProps) {
  const [progress, setProgress] = useState<Progress>();
  const { addToast, removeToast } = useToastContext();

  useEffect(() => {
    if (progress !== 'failed') return undefined;
    const timer = setTimeout(() => setProgress(undefined), FAILURE_SHOWN);
    return () => clearTimeout(timer);
  }, [progress]);

  /** The notice outlives the popup, which closes at the next click elsewhere. */
  function showFailure(error: unknown) {
    setProgress('failed');
    addToast(
      FAILURE_TOAST,
      <div className="Toast" role="alert">
        <ExportFailure error={error} close={() => removeToast(FAILURE_TOAST)} />
      </div>,
    );
  }

  function handleClick() {
    removeToast(FAILURE_TOAST);
    setProgress(ExportStage.GENERATING);
    registerDownloadSource('.ExportPopup', { x: 0, y: 30 });
    onExport(setProgress).then(() => setProgress(undefined), showFailure);
  }

  if (!progress) {
    return (
      <Button className="ExportPopupExportButton" disabled={disabled} onClick={handleClick}>
        <span className="export-icon">
          <FileIcon fileType={icon} iconStyle="mini" disabled={disabled} />
        </span>
        {children}
      </Button>
    );
  }
  return progress === 'failed' ? (
    <div className="ExportPopupExportButton error">
      <span className="export-icon">
        <Icon name="link-fail" />
      </span>
      Failed
    </div>
  ) : (
    <div className="ExportPopupExportButton loading" role="status">
      <span className="export-icon">
        <Spinner />
      </span>
      {progress}
    </div>
  );
}
