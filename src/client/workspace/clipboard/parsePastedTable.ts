import { sum } from 'es-toolkit';
import { getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { pasteBlock } from '#common/table/tableClipboardUtils.ts';
import { TABLE_DEFAULT_COLUMN_WIDTH } from '#common/table/tableConstants.ts';
import { createTableCellEntry } from '#common/table/tableInitialisationUtils.ts';
import { getCopiedTableText } from '../../element/table/copiedTableText.ts';
import { readPastedCells } from '../../element/table/tableClipboard.ts';
import { makeRoomForNumbers } from '../../element/table/tableColumnStyle.ts';
import { getInputSettings } from '../../element/table/tableSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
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
