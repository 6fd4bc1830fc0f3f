import type { ReactNode } from 'react';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { ExportPopupExportButton } from './ExportPopupExportButton.tsx';
import { downloadExport, type ElementExport, exportElement } from './exportActions.ts';

const ICONS = {
  [ExportMimeType.PDF]: FileType.PDF,
  [ExportMimeType.PNG]: FileType.IMAGE,
  [ExportMimeType.DOCX]: FileType.DOCX,
  [ExportMimeType.MARKDOWN]: FileType.TEXT,
  [ExportMimeType.PLAIN_TEXT]: FileType.TEXT,
};

export function ElementExportPopupButton({ children, ...request }: ElementExport & { children: ReactNode }) {
  const dispatch = useAppDispatch();

  async function handleExport(onDownloading: () => void) {
    const url = await dispatch(exportElement(request));
    onDownloading();
    await downloadExport(url);
  }

  return (
    <ExportPopupExportButton icon={ICONS[request.fileType]} onExport={handleExport}>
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
