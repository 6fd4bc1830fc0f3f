import { isEqual } from 'es-toolkit';
import { getBounds, getCurrentRange, toRange } from '#common/table/tableCellSelectionUtils.ts';
import { type CopySource, getCopySource, pasteBlock, readPastedBlock } from '#common/table/tableClipboardUtils.ts';
import type { CellCoords } from '#common/table/tableTypes.ts';
import { writeHtmlTable, writeTabSeparated } from '#common/table/writeTableTexts.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { selectCells } from './tableActions.ts';
import { clearCells, operateOnTable } from './tableOperations.ts';
import { getCellSelections, getShownCells } from './tableSelector.ts';

/** The source of the last copy in any table of this window. */
let copySource: CopySource | undefined;
let copiedPlace: ReturnType<typeof getSelectedPlace> | undefined;

/** The table and its selected cells. Of several ranges, the last is taken. */
const getSelectedPlace = (state: RootState, id: string) => ({
  id,
  range: getCurrentRange(getCellSelections(state, id)),
});

/** Answers what belongs on the system's clipboard. */
export const copyCells =
  (id: string, { cut = false } = {}): AppThunk<{ text: string; html: string }> =>
  (dispatch, getState) => {
    copiedPlace = getSelectedPlace(getState(), id);
    const { range } = copiedPlace;
    copySource = getCopySource(getShownCells(getState(), id), getBounds(range));
    if (cut) {
      dispatch(selectCells(id, [range]));
      dispatch(clearCells(id));
    }
    return { text: writeTabSeparated(copySource.texts), html: writeHtmlTable(copySource.texts) };
  };

/** The cells of the last copy when this is its text, else texts. */
export const readPastedCells = (text: string) => readPastedBlock(text, copySource);

/** Whether this is the text of the last copy, and its cells are still the selected ones. */
export const isCopyOfSelectedCells = (state: RootState, id: string, text: string) =>
  readPastedCells(text) === copySource?.cells && isEqual(getSelectedPlace(state, id), copiedPlace);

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
