import { delay } from 'es-toolkit';
import type { ReactNode } from 'react';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { ExportPopupExportButton, ExportStage, showWaiting } from './ExportPopupExportButton.tsx';
import { downloadExport, type ElementExport, exportElement } from './exportActions.ts';

const ICONS = {
  [ExportMimeType.PDF]: FileType.PDF,
  [ExportMimeType.PNG]: FileType.IMAGE,
  [ExportMimeType.DOCX]: FileType.DOCX,
  [ExportMimeType.MARKDOWN]: FileType.TEXT,
  [ExportMimeType.PLAIN_TEXT]: FileType.TEXT,
};

/** The word "Downloading" stays at least this long, so that it can be read. */
const MIN_DOWNLOADING_TIME = 2 * SECOND;

export function ElementExportPopupButton({ children, ...request }: ElementExport & { children: ReactNode }) {
  const dispatch = useAppDispatch();

  return (
    <ExportPopupExportButton
      icon={ICONS[request.fileType]}
      onExport={async (showStage) => {
        const url = await dispatch(exportElement(request, showWaiting(showStage)));
        showStage(ExportStage.DOWNLOADING);
        await Promise.all([downloadExport(url), delay(MIN_DOWNLOADING_TIME)]);
      }}
    >
      {children}
    </ExportPopupExportButton>
  );
}

export const LinearExportButtons = (props: Pick<ElementExport, 'elementId' | 'includeChildBoards'>) => (
  <>
    <ElementExportPopupButton {...props} format="linear" fileType={ExportMimeType.PDF} quality="high">
      PDF
    </ElementExportPopupButton>
    <ElementExportPopupButton {...props} format="linear" fileType={ExportMimeType.DOCX}>
      Word document
    </ElementExportPopupButton>
    <ElementExportPopupButton {...props} format="linear" fileType={ExportMimeType.MARKDOWN}>
      Markdown
    </ElementExportPopupButton>
    <ElementExportPopupButton {...props} format="linear" fileType={ExportMimeType.PLAIN_TEXT}>
      Plain text
    </ElementExportPopupButton>
  </>
);
