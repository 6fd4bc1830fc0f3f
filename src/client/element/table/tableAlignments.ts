import { uniq } from 'es-toolkit';
import type { CellDisplay } from '#common/table/tableCellFormattingUtils.ts';
import { TABLE_DEFAULT_VERTICAL_ALIGNMENT } from '#common/table/tableConstants.ts';
import type { CellTextAlignment, CellVerticalAlignment } from '#common/table/tableTypes.ts';

export const TEXT_ALIGNMENTS: CellTextAlignment[] = ['LEFT', 'CENTER', 'RIGHT'];
export const VERTICAL_ALIGNMENTS: CellVerticalAlignment[] = ['TOP', 'MIDDLE', 'BOTTOM'];

const getShared = <Value>(values: Value[]) => (uniq(values).length === 1 ? values[0] : undefined);

/** An alignment on which the cells differ is left out. */
export const getCommonAlignments = (cells: CellDisplay[]) => ({
  textAlignment: getShared(cells.map(({ alignment }) => alignment)),
  verticalAlignment: getShared(cells.map(({ cell }) => cell.verticalAlignment ?? TABLE_DEFAULT_VERTICAL_ALIGNMENT)),
});
