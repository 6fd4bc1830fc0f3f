import { type ReactNode, useEffect, useState } from 'react';
import type { FileType } from '#common/files/fileKinds.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { FileIcon } from '../../components/fileIcon/FileIcon.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { registerDownloadSource } from '../../hybridApp/registerDownloadSource.ts';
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

type Progress = { label: ExportStage } | { error: string };

type ExportButtonProps = {
  icon: FileType;
  disabled?: boolean;
  /** The button shows its progress until this has settled. */
  onExport: (showStage: ShowStage) => Promise<unknown>;
  children: ReactNode;
};

const ERROR_SHOWN = 2 * SECOND;

export function ExportPopupExportButton({ icon, disabled, onExport, children }: ExportButtonProps) {
  const [progress, setProgress] = useState<Progress>();

  useEffect(() => {
    if (!progress || !('error' in progress)) return undefined;
    const timer = setTimeout(() => setProgress(undefined), ERROR_SHOWN);
    return () => clearTimeout(timer);
  }, [progress]);

  function handleClick() {
    const showStage: ShowStage = (label) => setProgress({ label });
    showStage(ExportStage.GENERATING);
    registerDownloadSource('.ExportPopup', { x: 0, y: 30 });
    onExport(showStage).then(
      () => setProgress(undefined),
      (error) => setProgress({ error: getExportErrorText(error) }),
    );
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
  return 'error' in progress ? (
    <div className="ExportPopupExportButton error" role="alert">
      <span className="export-icon">
        <Icon name="link-fail" />
      </span>
      {progress.error}
    </div>
  ) : (
    <div className="ExportPopupExportButton loading" role="status">
      <span className="export-icon">
        <Spinner />
      </span>
      {progress.label}
    </div>
  );
}
