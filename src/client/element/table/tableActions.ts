import { isEqual } from 'es-toolkit';
import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import { TABLE_ELEMENT_CELL_SELECTIONS_UPDATE } from '#common/elements/selectionConstants.ts';
import { isSameTable, replayTableEdit } from '#common/table/mergeTables.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getStartCell, toRange } from '#common/table/tableCellSelectionUtils.ts';
import { TABLE_EDITOR_KEYS, type TableEditorKey } from '#common/table/tableConstants.ts';
import { getTableWidth, updateCells } from '#common/table/tableDataUtils.ts';
import { describeTableEdit } from '#common/table/tableExcerpt.ts';
import type { CellCoords, CellSelectionRange, TableCell, TableContent } from '#common/table/tableTypes.ts';
import { typeIntoTable } from '#common/table/tableTyping.ts';
import { saveActiveEditor } from '../../components/documentEditor/store/activeEditorActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { tableReplay } from '../../utils/undoRedo/tableReplay.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getCurrentlyEditingId, getIsCurrentlyEditingThisElement } from '../editing/currentlyEditingSelector.ts';
import { getCurrentCellSelections, getSingleSelectedElementId } from '../selection/selectedElementsSelector.ts';
import type { CellSelectionsUpdateAction } from '../selection/selectionReducer.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { FIRST_CELL, getCellSelections, getInputSettings, getTable } from './tableSelector.ts';

export const setCellSelections = (id: string, cellSelections?: CellSelectionRange[]): CellSelectionsUpdateAction => ({
  type: TABLE_ELEMENT_CELL_SELECTIONS_UPDATE,
  id,
  cellSelections,
});

/** Hands the keyboard to the grid, the selected cell or the title. An open cell is saved first. */
export const editTablePart =
  (id: string, editorKey: TableEditorKey): AppThunk =>
  (dispatch, getState) => {
    const isThere = () => getIsCurrentlyEditingThisElement(getState(), { elementId: id, editorKey });
    if (!isThere()) dispatch(saveActiveEditor());
    if (!isThere()) dispatch(editElement({ id, editorKey }));
  };

export const selectCells =
  (id: string, ranges: CellSelectionRange[]): AppThunk =>
  (dispatch, getState) => {
    dispatch(editTablePart(id, TABLE_EDITOR_KEYS.GRID));
    if (!isEqual(ranges, getCellSelections(getState(), id))) dispatch(setCellSelections(id, ranges));
  };

type TableUpdate = {
  id: string;
  tableContent: TableContent;
  /** The table as the user knew it, where it has changed out of sight. */
  base?: TableContent;
  /** The cells that are selected afterwards, where they are others. */
  cellSelections?: CellSelectionRange[];
  transactionId?: number;
};

const describeEdit = (base: TableContent, edited: TableContent) => ({
  changes: { width: getTableWidth(edited) },
  ...describeTableEdit(base, edited),
});

tableReplay.current = (element, update, edit, written) => {
  const current = readTable(element);
  const replayed = replayTableEdit(edit, current, written);
  return isSameTable(replayed, current) ? [] : [{ ...update, ...describeEdit(current, replayed) }];
};

/** Undo and redo bring the cell selection along. */
export const updateTableElement =
  ({ id, tableContent, base: known, cellSelections, transactionId }: TableUpdate): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    if (!getElementByIdSelector(state, { elementId: id })) return;

    const isSelected = getSingleSelectedElementId(state) === id;
    const before = setCellSelections(id, isSelected ? getCurrentCellSelections(state) : undefined);
    const isMoving = cellSelections && !isEqual(cellSelections, before.cellSelections);
    const after = isMoving ? setCellSelections(id, cellSelections) : before;
    const base = known ?? getTable(state, id);
    if (!isSameTable(tableContent, base)) {
      dispatch(
        updateElement({
          id,
          updateType: ElementUpdateType.TABLE,
          ...describeEdit(base, tableContent),
          batchUndoActions: [before],
          batchRedoActions: [after],
          transactionId,
        }),
      );
    }
    if (isMoving) dispatch(after);
  };

/** The cell is written into the table as it is now, so that nothing is lost which arrived meanwhile. */
export const updateCell =
  (id: string, coords: CellCoords, update: (cell: TableCell) => TableCell): AppThunk =>
  (dispatch, getState) =>
    dispatch(
      updateTableElement({ id, tableContent: updateCells(getTable(getState(), id), [toRange(coords)], update) }),
    );

/** While the table is edited, the ticked cell becomes the selected one, as any other that is clicked. */
export const toggleCheckbox =
  (id: string, coords: CellCoords): AppThunk =>
  (dispatch, getState) => {
    dispatch(updateCell(id, coords, (cell) => ({ ...cell, value: String(cell.value?.toLowerCase() !== 'true') })));
    if (getCurrentlyEditingId(getState()) === id) dispatch(selectCells(id, [toRange(coords)]));
  };

/**
 * Enters what was typed before the table could take keys, from the cell on that was selected then. Answers the cell at
 * which the typing has arrived.
 */
export const enterTexts =
  (id: string, typed: string, selections = FIRST_CELL): AppThunk<CellCoords> =>
  (dispatch, getState) => {
    const start = getStartCell(selections[0]);
    const { table, coords } = typeIntoTable(getTable(getState(), id), typed, getInputSettings(getState()), start);
    dispatch(updateTableElement({ id, tableContent: table }));
    return coords;
  };
