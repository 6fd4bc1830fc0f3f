/*
 * Holds the toolbar tools that act on the cells of the selected table: adding lines, starting a
 * formula, aligning and colouring. Each tool takes the table's id from the toolbar's selection and
 * reads the table or its selected cells from the store. Lasting changes are dispatched as table
 * operations, whereas the formula and the colour preview go straight to the table's view. That
 * view is looked up at the moment of use and may be absent, in which case nothing happens.
 */
import { capitalize } from 'es-toolkit';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { getCommonAlignments, TEXT_ALIGNMENTS, VERTICAL_ALIGNMENTS } from '#client/element/table/tableAlignments.ts';
import { getCellBackgroundCss, TABLE_CELL_COLORS } from '#client/element/table/tableCellColors.ts';
import { getTableView } from '#client/element/table/tableManager.ts';
import {
  addColsRight,
  addRowsBelow,
  setCellAlignment,
  setCellBackground,
} from '#client/element/table/tableOperations.ts';
import { getCellSelections, getTable } from '#client/element/table/tableSelector.ts';
import { useAppDispatch, useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { isSingleCellSelection } from '#common/table/tableCellSelectionUtils.ts';
import { updateCells } from '#common/table/tableDataUtils.ts';
import { getRoomLeft } from '#common/table/tableStructureUtils.ts';
import type { CellTextAlignment, CellVerticalAlignment, TableAxis } from '#common/table/tableTypes.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarTool } from '../../ToolbarTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { ColorToolIcon } from '../colorTools/ColorToolIcon.tsx';
import { DesktopColorPopup } from '../colorTools/popup/DesktopColorPopup.tsx';
import { RichTextTool } from '../editorTools/RichTextTool.tsx';
import { getTableId, useSelectedCells } from './useSelectedCells.ts';
import './tableTools.scss';

/**
 * Makes a component for one direction. Call it at module level only: a call during render would
 * give React a new component type each time and remount the button. The axis and the add action
 * have to belong together, as the axis alone decides when the button is disabled.
 */
const createAddTool = (className: string, axis: TableAxis, iconName: IconName, add: (id: string) => AppThunk) =>
  function AddLinesTool(props: ToolViewProps) {
    const id = getTableId(props);
    const dispatch = useAppDispatch();
    // Comparing inside the selector gives a boolean, so the button renders again when the table
    // becomes full or gets room, not at each added line.
    const isFull = useAppSelector((state) => getRoomLeft(getTable(state, id), axis) <= 0);
    return (
      <RichTextTool
        {...{ className, iconName }}
        item={props.item}
        disabled={isFull}
        onClick={() => dispatch(add(id))}
      />
    );
  };

export const AddColumnTool = createAddTool('AddColumnTool', 'col', 'toolbar-add-column', addColsRight);
export const AddRowTool = createAddTool('AddRowTool', 'row', 'toolbar-add-row', addRowsBelow);

export function TableCellFormulaTool(props: ToolViewProps) {
  const id = getTableId(props);
  // A formula goes into one cell, so the tool is disabled for any other selection.
  const isSingleCell = useAppSelector((state) => isSingleCellSelection(getCellSelections(state, id)));
  const start = () => getTableView(id)?.addFormulaToCell();
  return (
    <RichTextTool
      className="TableCellFormulaTool"
      item={props.item}
      iconName="toolbar-formula"
      disabled={!isSingleCell}
      onClick={start}
    />
  );
}

/**
 * One map serves both directions, and its Record type makes the compiler ask for an icon when an
 * alignment is added to either union.
 */
const ALIGNMENT_ICONS: Record<CellTextAlignment | CellVerticalAlignment, IconName> = {
  LEFT: 'toolbar-align-left',
  CENTER: 'toolbar-align-center',
  RIGHT: 'toolbar-align-right',
  TOP: 'toolbar-align-top',
  MIDDLE: 'toolbar-align-middle',
  BOTTOM: 'toolbar-align-bottom',
};

/**
 * The button shows the text alignment that the selected cells share, or the justified icon when
 * they share none. Vertical alignment shows only in the popup, where the shared choice of each
 * direction is marked active.
 */
export function TableCellAlignmentTool(props: ToolViewProps) {
  const id = getTableId(props);
  const dispatch = useAppDispatch();
  const common = getCommonAlignments(useSelectedCells(id));
  const popupId = PopupId.TABLE_CELL_ALIGNMENT_TOOL;
  const icon = <Icon name={common.textAlignment ? ALIGNMENT_ICONS[common.textAlignment] : 'toolbar-align-justified'} />;

  // The key names the direction to change, and only that one is sent: choosing TOP dispatches {
  // verticalAlignment: 'TOP' } and says nothing about the text alignment.
  const renderChoice = (key: keyof typeof common, alignment: keyof typeof ALIGNMENT_ICONS) => (
    <ToolbarTool
      key={alignment}
      className="RichTextTool"
      name={capitalize(alignment)}
      isActive={common[key] === alignment}
      preventFocusChange
      onClick={() => dispatch(setCellAlignment(id, { [key]: alignment }))}
    >
      <Icon name={ALIGNMENT_ICONS[alignment]} />
    </ToolbarTool>
  );

  return (
    <ToolbarPopupTool toolName="CellAlignment" popupId={popupId} name={props.item.name} icon={icon} preventFocus>
      <ToolbarPopup popupId={popupId} buttonSelector=".CellalignmentTool .icon" className="CellToolsPopup">
        <div className="CellTools">
          <div className={`tool-grid toolbar-size-${props.gridSizeName}`}>
            {TEXT_ALIGNMENTS.map((alignment) => renderChoice('textAlignment', alignment))}
            {VERTICAL_ALIGNMENTS.map((alignment) => renderChoice('verticalAlignment', alignment))}
          </div>
        </div>
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}

/**
 * Hovering and choosing take different paths: a preview is handed to the table's view and leaves
 * the store alone, while a chosen colour is dispatched for the selected cells. The end of the
 * preview clears it, so the view goes back to the stored table.
 */
export function TableCellColorTool(props: ToolViewProps) {
  const id = getTableId(props);
  const { dispatch, getState } = useAppStore();
  // The first selected cell stands for the whole selection, in the icon and in the popup, even if
  // other cells differ. This relies on at least one cell being selected.
  const [{ cell }] = useSelectedCells(id);
  const icon = <ColorToolIcon color={getCellBackgroundCss(cell.background)} />;

  // Starts from the stored table each time, so previews don't build on each other: going from red
  // to blue shows blue over the stored cells. The state is read when called, which spares the tool
  // a subscription to the whole table.
  function preview(background: string) {
    const [table, selections] = [getTable(getState(), id), getCellSelections(getState(), id)];
    getTableView(id)?.setPreview(updateCells(table, selections, (each) => ({ ...each, background })));
  }

  return (
    <ToolbarPopupTool
      toolName="CellColor"
      className="ColorTool"
      toolClassName="table-cell-color-tool"
      popupId={PopupId.COLOR}
      name={props.item.name}
      icon={icon}
      preventFocus
    >
      <DesktopColorPopup
        popupId={PopupId.COLOR}
        buttonSelector=".CellcolorTool .icon"
        selectedElements={props.selectedElements}
        selectedColor={cell.background}
        customDefaultColors={TABLE_CELL_COLORS}
        customColorHandler={(color) => dispatch(setCellBackground(id, color))}
        customTempColorHandler={preview}
        onPreviewEnd={() => getTableView(id)?.setPreview(undefined)}
      />
    </ToolbarPopupTool>
  );
}
