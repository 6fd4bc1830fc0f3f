// What keys, tools and the menu do to the selected cells of a table. Each is one undo step.
import { omit } from 'es-toolkit';
import { updateCellType, updateCellTypeFormat } from '#common/table/cellTypes/changeCellType.ts';
import { cellIsReadOnly, createNewCellData } from '#common/table/cellTypes/tableCellTypeUtils.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { type CellDisplay, getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import {
  type Bounds,
  boundsToRange,
  getBounds,
  getCurrentRange,
  getSpanIndexes,
  getSpanLength,
  getWholeLinesRange,
  isWholeLines,
  type Span,
} from '#common/table/tableCellSelectionUtils.ts';
import { addTextStyle, hasInlineStyle, removeTextStyle } from '#common/table/tableCellTextUtils.ts';
import { fillCells, updateCells } from '#common/table/tableDataUtils.ts';
import { getRoomLeft, insertLines, moveLines, removeLines } from '#common/table/tableStructureUtils.ts';
import type {
  CellFormattingOptions,
  CellSelectionRange,
  CellTypeName,
  InputSettings,
  TableAxis,
  TableCell,
  TableContent,
} from '#common/table/tableTypes.ts';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { updateTableElement } from './tableActions.ts';
import { getTableView } from './tableManager.ts';
import { getCellSelections, getInputSettings, getTable } from './tableSelector.ts';

type Situation = {
  table: TableContent;
  selections: CellSelectionRange[];
  /** The range that was selected last. */
  range: CellSelectionRange;
  bounds: Bounds;
  settings: InputSettings;
};

type Outcome = { tableContent: TableContent; cellSelections?: CellSelectionRange[] } | undefined;

export const operateOnTable =
  (id: string, operation: (situation: Situation) => Outcome): AppThunk =>
  (dispatch, getState) => {
    dispatch(saveActiveEditor());
    const state = getState();
    const selections = getCellSelections(state, id);
    const range = getCurrentRange(selections);
    const table = getTable(state, id);
    const outcome = operation({
      table,
      selections,
      range,
      bounds: getBounds(range),
      settings: getInputSettings(state),
    });
    if (outcome) dispatch(updateTableElement({ id, ...outcome }));
  };

const updateSelectedCells = (id: string, update: (shown: CellDisplay, situation: Situation) => TableCell) =>
  operateOnTable(id, (situation) => {
    const { table, selections, settings } = situation;
    const shown = getTableDisplay(table.data, settings.locale);
    return {
      tableContent: updateCells(table, selections, (_cell, { row, col }) => update(shown[row][col], situation)),
    };
  });

export const clearCells = (id: string) =>
  updateSelectedCells(id, ({ cell }, { settings }) => createNewCellData(cell, null, settings));

/** Whoever styles a cell while writing in it goes on there. A new type ends the writing, as it may change the text. */
const styleSelectedCells =
  (id: string, update: Parameters<typeof updateSelectedCells>[1]): AppThunk =>
  (dispatch) => {
    dispatch(updateSelectedCells(id, update));
    getTableView(id)?.resumeWriting();
  };

/** The first cell decides whether the style is given to all or taken from all. Without one, colours are removed. */
export const applyTextStyle = (id: string, style?: string) =>
  styleSelectedCells(id, ({ cell }, { table, bounds }) =>
    style && hasInlineStyle(table.data[bounds.row.first][bounds.col.first], style)
      ? removeTextStyle(cell, style)
      : addTextStyle(cell, style),
  );

export const setCellAlignment = (id: string, alignment: Pick<TableCell, 'textAlignment' | 'verticalAlignment'>) =>
  styleSelectedCells(id, ({ cell }) => ({ ...cell, ...alignment }));

export const setCellBackground = (id: string, background: string | null) =>
  styleSelectedCells(id, ({ cell }) => (background ? { ...cell, background } : omit(cell, ['background'])));

export const setCellType = (id: string, name: CellTypeName) =>
  updateSelectedCells(id, (shown, { settings }) => updateCellType(shown, name, settings));

export const setCellTypeFormat = (id: string, options: CellFormattingOptions) =>
  updateSelectedCells(id, ({ cell }) => updateCellTypeFormat(cell, options));

/** Ticks the selected checkboxes, or clears them when the first cell is ticked. */
export const toggleCheckboxes = (id: string) =>
  updateSelectedCells(id, ({ cell }, { table, bounds }) => {
    const isTicked = table.data[bounds.row.first][bounds.col.first].value?.toLowerCase() === 'true';
    return cellIsReadOnly(cell) ? { ...cell, value: String(!isTicked) } : cell;
  });

/** Adds as many rows or columns as are selected, and selects them. Whole columns count as one row, and the reverse. */
const addLines = (id: string, axis: TableAxis, side: 'before' | 'after') =>
  operateOnTable(id, ({ table, range, bounds }) => {
    const wanted = isWholeLines(range, axis === 'row' ? 'col' : 'row') ? 1 : getSpanLength(bounds[axis]);
    const count = Math.min(wanted, getRoomLeft(table, axis));
    if (count <= 0) return undefined;

    const first = side === 'before' ? bounds[axis].first : bounds[axis].last + 1;
    const added = { first, last: first + count - 1 };
    const selected = isWholeLines(range, axis)
      ? getWholeLinesRange(axis, added.first, added.last, getTableSize(table.data))
      : boundsToRange({ ...bounds, [axis]: added });
    return { tableContent: insertLines(table, axis, first, count), cellSelections: [selected] };
  });

export const addRowsAbove = (id: string) => addLines(id, 'row', 'before');
export const addRowsBelow = (id: string) => addLines(id, 'row', 'after');
export const addColsLeft = (id: string) => addLines(id, 'col', 'before');
export const addColsRight = (id: string) => addLines(id, 'col', 'after');

export const getSelectedLines = (selections: CellSelectionRange[], axis: TableAxis) => [
  ...new Set(selections.flatMap((range) => getSpanIndexes(getBounds(range)[axis]))),
];

const removeSelectedLines = (id: string, axis: TableAxis) =>
  operateOnTable(id, ({ table, selections, range, bounds }) => {
    const tableContent = removeLines(table, axis, getSelectedLines(selections, axis));
    if (tableContent === table) return undefined;

    const { first } = bounds[axis];
    const selected = isWholeLines(range, axis)
      ? getWholeLinesRange(axis, first, first, getTableSize(table.data))
      : boundsToRange({ ...bounds, [axis]: { first, last: first } });
    return { tableContent, cellSelections: [selected] };
  });

export const removeRows = (id: string) => removeSelectedLines(id, 'row');
export const removeCols = (id: string) => removeSelectedLines(id, 'col');

export const moveTableLines = (id: string, axis: TableAxis, moved: Span, first: number) =>
  operateOnTable(id, ({ table }) => ({
    tableContent: moveLines(table, axis, moved, first),
    cellSelections: [getWholeLinesRange(axis, first, first + getSpanLength(moved) - 1, getTableSize(table.data))],
  }));

export const fillFromSelection = (id: string, target: CellSelectionRange) =>
  operateOnTable(id, ({ table, bounds }) => ({
    tableContent: fillCells(table, bounds, target),
    cellSelections: [target],
  }));

/** The first selected row goes into the others; a row that is selected alone takes the one above it. */
export const fillDown = (id: string) =>
  operateOnTable(id, ({ table, bounds }) => {
    const { first, last } = bounds.row;
    const source = first === last ? Math.max(0, first - 1) : first;
    const target = boundsToRange({ ...bounds, row: { first: source, last } });
    return { tableContent: fillCells(table, { ...bounds, row: { first: source, last: source } }, target) };
  });
