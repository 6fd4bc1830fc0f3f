import { getBounds, getCurrentRange, toRange } from '#common/table/tableCellSelectionUtils.ts';
import { type CopySource, getCopySource, pasteBlock, readPastedBlock } from '#common/table/tableClipboardUtils.ts';
import type { CellCoords } from '#common/table/tableTypes.ts';
import { writeHtmlTable, writeTabSeparated } from '#common/table/writeTableTexts.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { selectCells } from './tableActions.ts';
import { clearCells, operateOnTable } from './tableOperations.ts';
import { getCellSelections, getShownCells } from './tableSelector.ts';

/** The source of the last copy in any table of this window. */
let copySource: CopySource | undefined;

/** Answers what belongs on the system's clipboard. Of several ranges, the last is taken. */
export const copyCells =
  (id: string, { cut = false } = {}): AppThunk<{ text: string; html: string }> =>
  (dispatch, getState) => {
    const range = getCurrentRange(getCellSelections(getState(), id));
    copySource = getCopySource(getShownCells(getState(), id), getBounds(range));
    if (cut) {
      dispatch(selectCells(id, [range]));
      dispatch(clearCells(id));
    }
    return { text: writeTabSeparated(copySource.texts), html: writeHtmlTable(copySource.texts) };
  };

/** The cells of the last copy when this is its text, else texts. */
export const readPastedCells = (text: string) => readPastedBlock(text, copySource);

type PasteOptions = {
  /** Where the cells go in place of the selected ones. The table grows for them. */
  below?: CellCoords;
  onTooLarge: () => void;
};

/** Changes nothing when the cells are more than a table can hold. */
export const pasteCells = (id: string, text: string, { below, onTooLarge }: PasteOptions) =>
  operateOnTable(id, ({ table, bounds, settings }) => {
    const block = readPastedCells(text);
    if (!text && block !== copySource?.cells) return undefined;

    const pasted = pasteBlock(table, block, below ? getBounds(toRange(below)) : bounds, settings);
    if (!pasted) onTooLarge();
    return pasted && { tableContent: pasted.content, cellSelections: [pasted.range] };
  });
