import { capitalize } from 'es-toolkit';
import { ContextMenu } from '#client/components/contextMenu/ContextMenu.tsx';
import { type ContextMenuRows, MENU_DIVIDER } from '#client/components/contextMenu/contextMenuTypes.ts';
import { isGlobalDebugEnabled } from '#client/debug/debugUtil.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import { getCurrentRange, isWholeLines } from '#common/table/tableCellSelectionUtils.ts';
import { getRoomLeft } from '#common/table/tableStructureUtils.ts';
import type { TableAxis } from '#common/table/tableTypes.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { getCommonAlignments, TEXT_ALIGNMENTS, VERTICAL_ALIGNMENTS } from '../tableAlignments.ts';
import { copyCells } from '../tableClipboard.ts';
import {
  addColsLeft,
  addColsRight,
  addRowsAbove,
  addRowsBelow,
  clearCells,
  fillDown,
  getSelectedLines,
  removeCols,
  removeRows,
  setCellAlignment,
} from '../tableOperations.ts';
import { getCellSelections, getSelectedShownCells, getTable } from '../tableSelector.ts';

type TableContextMenuProps = {
  elementId: string;
  position: Point;
  onPaste: (text: string) => void;
  onClipboardRefused: () => void;
  onClose: () => void;
};

const LINE_NAMES = { row: 'row', col: 'column' };

const INSERTIONS = [
  { label: 'Add row above', axis: 'row', key: '↑', add: addRowsAbove },
  { label: 'Add row below', axis: 'row', key: '↓', add: addRowsBelow },
  { label: 'Add column left', axis: 'col', key: '←', add: addColsLeft },
  { label: 'Add column right', axis: 'col', key: '→', add: addColsRight },
] as const;

export function TableContextMenu({
  elementId: id,
  position,
  onPaste,
  onClipboardRefused,
  onClose,
}: TableContextMenuProps) {
  const { dispatch, getState } = useAppStore();
  const table = getTable(getState(), id);
  const cells = getSelectedShownCells(getState(), id);
  const common = getCommonAlignments(cells);
  const runs = (operation: AppThunk) => () => dispatch(operation);

  const withClipboard = (use: (clipboard: Clipboard) => Promise<unknown>) => async () => {
    try {
      await use(navigator.clipboard);
    } catch {
      onClipboardRefused();
    }
  };

  // Cut cells are cleared only once the clipboard has them.
  const copy = (cut: boolean) =>
    withClipboard(async (clipboard) => {
      await clipboard.writeText(dispatch(copyCells(id)).text);
      if (cut) dispatch(copyCells(id, { cut }));
    });

  function getRemoval(axis: TableAxis) {
    const selections = getCellSelections(getState(), id);
    const { length } = getSelectedLines(selections, axis);
    const label = `Delete ${pluralise(LINE_NAMES[axis], length)}`;
    // The keys delete columns only where whole columns are selected.
    const hasKeys = isWholeLines(getCurrentRange(selections), 'col') === (axis === 'col');
    return (
      length < getTableSize(table.data)[axis] && {
        label,
        isFatal: true,
        shortcut: hasKeys ? ['cmd', 'backspace'] : undefined,
        onSelect: runs(axis === 'row' ? removeRows(id) : removeCols(id)),
      }
    );
  }

  const alignments: ContextMenuRows = [
    ...TEXT_ALIGNMENTS.map((textAlignment) => ({
      label: capitalize(textAlignment),
      active: common.textAlignment === textAlignment,
      onSelect: runs(setCellAlignment(id, { textAlignment })),
    })),
    MENU_DIVIDER,
    ...VERTICAL_ALIGNMENTS.map((verticalAlignment) => ({
      label: capitalize(verticalAlignment),
      active: common.verticalAlignment === verticalAlignment,
      onSelect: runs(setCellAlignment(id, { verticalAlignment })),
    })),
  ];

  const items: ContextMenuRows = [
    { label: 'Cut', shortcut: ['cmd', 'X'], onSelect: copy(true) },
    { label: 'Copy', shortcut: ['cmd', 'C'], onSelect: copy(false) },
    {
      label: 'Paste',
      shortcut: ['cmd', 'V'],
      onSelect: withClipboard((clipboard) => clipboard.readText().then(onPaste)),
    },
    MENU_DIVIDER,
    ...INSERTIONS.filter(({ axis }) => getRoomLeft(table, axis) > 0).map(({ label, key, add }) => ({
      label,
      shortcut: ['alt', key],
      onSelect: runs(add(id)),
    })),
    MENU_DIVIDER,
    { label: 'Fill down', shortcut: ['cmd', 'D'], onSelect: runs(fillDown(id)) },
    { label: 'Alignment', items: alignments },
    { label: `Clear ${pluralise('cell', cells.length)}`, shortcut: ['del'], onSelect: runs(clearCells(id)) },
    isGlobalDebugEnabled() && { label: 'Debug table', onSelect: () => console.info(table) },
    isGlobalDebugEnabled() && { label: 'Debug cells', onSelect: () => console.info(cells) },
    MENU_DIVIDER,
    getRemoval('row'),
    getRemoval('col'),
  ];

  return <ContextMenu position={position} items={items} onClose={onClose} />;
}
