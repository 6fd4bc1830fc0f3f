import { sum } from 'es-toolkit';
import { useCallback, useEffect, useRef, useState } from 'react';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getCurrentRange, toRange } from '#common/table/tableCellSelectionUtils.ts';
import { resizeTable } from '#common/table/tableSizeUtils.ts';
import type { CellCoords, TableContent } from '#common/table/tableTypes.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppStore } from '../../store/storeHooks.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import type { ElementContainerProps, ElementEvents } from '../elementViewTypes.ts';
import {
  ElementResizeHandle,
  type ElementResizeHandleProps,
  shouldShowResizeHandle,
} from '../resizing/ElementResizeHandle.tsx';
import type { DraggedSize } from '../resizing/resizeGesture.ts';
import { getCellAtPoint } from './controls/gridPointer.ts';
import { Table } from './Table.tsx';
import { selectCells, setCellSelections, toggleCheckbox, updateTableElement } from './tableActions.ts';
import { getCellSelections } from './tableSelector.ts';

const TableControls = lazyView(() => import('./controls/TableControls.tsx'), 'TableControls');

export function TableContainer(props: ElementContainerProps) {
  const { elementId, element, gridSize, isEditable, isEditing, isSingleSelected, isRemotelyActive } = props;
  const { dispatch, getState } = useAppStore();
  const gridRef = useRef<HTMLDivElement>(null);
  const [preview, setPreview] = useState<TableContent>();
  const heightBeforeResize = useRef<number>(undefined);

  // The controls load ahead of time: they take the second half of a double click and the first key.
  useEffect(() => void (isEditable && TableControls.preload()), [isEditable]);

  const toggle = useCallback(
    (coords: CellCoords) => dispatch(toggleCheckbox(elementId, coords)),
    [dispatch, elementId],
  );

  const elementEvents: ElementEvents = {
    ...props.elementEvents,
    // The clicked cell takes what is typed next. The second click edits the table, also while its controls are loading.
    onClick(click) {
      props.elementEvents.onClick(click);
      const grid = gridRef.current;
      const isPlain = !click.shiftKey && !hasCommandModifier(click);
      // While cells are selected, a click here is only the end of a drag over them.
      if (!isEditable || isEditing || !isPlain || !grid?.contains(click.target as Node)) return;
      const clicked = [toRange(getCellAtPoint(grid, click))];
      dispatch(isSingleSelected ? selectCells(elementId, clicked) : setCellSelections(elementId, clicked));
    },
  };

  function getResizedTable({ width, height }: DraggedSize) {
    const table = readTable(element);
    heightBeforeResize.current ??= (gridRef.current?.closest<HTMLElement>('.Table')?.offsetHeight ?? 0) / gridSize;
    const change = {
      width: width - sum(table.colWidthsGU),
      height: height === undefined ? 0 : height - heightBeforeResize.current,
    };
    const selected = isEditing ? getCurrentRange(getCellSelections(getState(), elementId)) : undefined;
    return resizeTable(table, change, selected);
  }

  const resizing: ElementResizeHandleProps = {
    elementId,
    gridSize,
    setTempSize(size) {
      setPreview(size && getResizedTable(size));
      if (!size) heightBeforeResize.current = undefined;
    },
    setElementSize: (size, { transactionId }) =>
      dispatch(updateTableElement({ id: elementId, tableContent: getResizedTable(size), transactionId })),
  };

  const hasControls = isEditable && isSingleSelected;

  return (
    <Table
      {...props}
      elementEvents={elementEvents}
      gridRef={gridRef}
      preview={hasControls ? preview : undefined}
      onToggle={isEditable && !isRemotelyActive ? toggle : undefined}
      controls={hasControls && <TableControls {...props} gridRef={gridRef} setPreview={setPreview} />}
    >
      {shouldShowResizeHandle(props) && <ElementResizeHandle {...resizing} />}
    </Table>
  );
}
