import { sum } from 'es-toolkit';
import { getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { pasteBlock } from '#common/table/tableClipboardUtils.ts';
import { TABLE_DEFAULT_COLUMN_WIDTH, TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import { createTableCellEntry } from '#common/table/tableInitialisationUtils.ts';
import { getCopiedTableText } from '../../element/table/copiedTableText.ts';
import { editTablePart } from '../../element/table/tableActions.ts';
import { isCopyOfSelectedCells, pasteCells, readPastedCells } from '../../element/table/tableClipboard.ts';
import { makeRoomForNumbers } from '../../element/table/tableColumnStyle.ts';
import { getInputSettings } from '../../element/table/tableSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import type { PastedData } from './pasteActions.ts';

const FIRST = { first: 0, last: 0 };

/** The content of a new table. Nothing for a single cell, and null for more than a table can hold. */
export function parsePastedTable(texts: Pick<PastedData, 'html' | 'text'>, state: RootState) {
  const block = readPastedCells(getCopiedTableText(texts) ?? '');
  if (block.flat().length < 2) return undefined;

  const cell = { data: [[createTableCellEntry()]], colWidthsGU: [TABLE_DEFAULT_COLUMN_WIDTH] };
  const settings = getInputSettings(state);
  const pasted = pasteBlock(cell, block, { row: FIRST, col: FIRST }, settings)?.content;
  if (!pasted) return null;
  const colWidthsGU = makeRoomForNumbers(getTableDisplay(pasted.data, settings.locale), pasted.colWidthsGU);
  return { tableContent: { ...pasted, colWidthsGU }, width: sum(colWidthsGU) };
}

export const pasteIntoTable =
  (id: string, texts: Pick<PastedData, 'html' | 'text'>, pasteBeside: () => Promise<void>): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const text = getCopiedTableText(texts) ?? texts.text;
    // Whoever copies cells and leaves them with Escape wants a table of their own. Here they would replace themselves.
    if (isCopyOfSelectedCells(getState(), id, text)) return pasteBeside();
    dispatch(editTablePart(id, TABLE_EDITOR_KEYS.GRID));
    dispatch(pasteCells(id, text, { onTooLarge: pasteBeside }));
  };
