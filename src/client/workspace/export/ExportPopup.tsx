import { ExportMimeType } from '#common/export/exportConstants.ts';
import { ToggleInput } from '../../components/form/fields/ToggleInput.tsx';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useLocalStorage } from '../../utils/services/localStorage/localStorageHooks.ts';
import { ElementExportPopupButton, LinearExportButtons } from './ElementExportPopupButton.tsx';
import { MediaExportPopupButton } from './MediaExportPopupButton.tsx';

export function ExportPopup() {
  const boardId = useAppSelector(getCurrentBoardId);
  const [isSharp, setIsSharp] = useLocalStorage('exportIsSharp', true);
  const [includeChildBoards, setIncludeChildBoards] = useLocalStorage('exportIncludesSubBoards', false);
  if (!boardId) return null;

  const canvas = { elementId: boardId, format: 'canvas', quality: isSharp ? 'high' : 'regular' } as const;
  return (
    <div className="ExportPopup">
      <section>
        <h2>The board as it looks</h2>
        <ElementExportPopupButton {...canvas} fileType={ExportMimeType.PDF}>
          One-page PDF
        </ElementExportPopupButton>
        <ElementExportPopupButton {...canvas} fileType={ExportMimeType.PNG}>
          PNG image
        </ElementExportPopupButton>
        <ToggleInput label="High quality" active={isSharp} onChange={() => setIsSharp(!isSharp)} />
      </section>
      <section>
        <h2>Its content as a document</h2>
        <LinearExportButtons elementId={boardId} includeChildBoards={includeChildBoards} />
        <ToggleInput
          label="Include sub-boards"
          active={includeChildBoards}
          onChange={() => setIncludeChildBoards(!includeChildBoards)}
        />
      </section>
      <section>
        <MediaExportPopupButton boardId={boardId} />
      </section>
    </div>
  );
}
