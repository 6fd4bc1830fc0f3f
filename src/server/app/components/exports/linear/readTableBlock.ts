import { getIsLightElementColor } from '#common/colors/colorComparisonUtil.ts';
import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { getElementColorHexValue } from '#common/colors/elementColorFormatUtil.ts';
import { getRawTextFromCellContentString } from '#common/table/tableCellContentStringUtils.ts';
import { isCellTypeCheckbox, readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { type CellDisplay, getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { getCellDocument } from '#common/table/tableCellTextUtils.ts';
import type { StoredElement } from '../../elementStore/elementRows.ts';
import { type CellBlock, getMarkerSymbol, INK, readRichText, type TableBlock } from './blocks.ts';

function readCellRuns({ cell, result, text }: CellDisplay) {
  if (isCellTypeCheckbox(cell) && typeof result === 'boolean')
    return [{ text: getMarkerSymbol(result ? 'done' : 'open') }];
  const isPlain = text === getRawTextFromCellContentString(cell.value);
  const blocks = readRichText(getCellDocument(cell, isPlain ? undefined : text), 0);
  return blocks.flatMap(({ runs }) => runs);
}

function readCell(display: CellDisplay): CellBlock {
  const { cell, text, alignment } = display;
  const background = cell.background ? getElementColorHexValue(cell.background, BACKGROUND_COLORS) : undefined;
  const color = background && !getIsLightElementColor(background) ? INK.onDark : undefined;
  return {
    text,
    runs: readCellRuns(display).map((run) => ({ color, ...run })),
    align: alignment === 'LEFT' ? undefined : alignment === 'RIGHT' ? 'right' : 'center',
    background: background ?? undefined,
  };
}

export function readTableBlock(element: StoredElement, locale: string, timezone?: string): TableBlock {
  const { data, colWidthsGU: widths } = readTable(element);
  return { type: 'table', widths, rows: getTableDisplay(data, locale, timezone).map((row) => row.map(readCell)) };
}
