import { clamp, sum } from 'es-toolkit';
import type { MouseEvent, PointerEvent, RefObject } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { preventFling } from '#client/utils/dom/touchEventUtil.ts';
import { resizeColumns } from '#common/table/tableSizeUtils.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { updateTableElement } from '../tableActions.ts';
import { getTable } from '../tableSelector.ts';
import { followPointer, getRowNodes } from './gridPointer.ts';

/** The width in grid units to which a column is fitted at most: a long text is to wrap. */
const MAX_FITTED_WIDTH = 60;

export type ColumnResizeProps = {
  elementId: string;
  table: TableContent;
  gridSize: number;
  gridRef: RefObject<HTMLElement | null>;
  setPreview: (table?: TableContent) => void;
};

/** The width that the column's widest text needs on one line, in pixels at zoom 1. */
function measureColumn(grid: Element, col: number) {
  const cells = getRowNodes(grid).map((row) => row.children[col] as HTMLElement);
  // In an open cell, what is being written counts.
  const openCell = grid.querySelector<HTMLElement>('.CellEditor');
  if (openCell && Number(openCell.style.gridColumnStart) === col + 1) {
    cells[Number(openCell.style.gridRowStart) - 1] = openCell;
  }
  for (const cell of cells) cell.style.width = 'max-content';
  const widest = Math.max(...cells.map((cell) => cell.offsetWidth));
  for (const cell of cells) cell.style.width = '';
  return widest;
}

type ColumnResizeHandleProps = ColumnResizeProps & {
  col: number;
  /** The columns that are resized along with this one, itself included. */
  cols: number[];
};

export function ColumnResizeHandle(props: ColumnResizeHandleProps) {
  const { col, cols, elementId, table, gridSize, gridRef, setPreview } = props;
  const { dispatch, getState } = useAppStore();

  /** Saves the widths without closing an open cell. */
  function save(getWidth: (col: number) => number) {
    const tableContent = resizeColumns(getTable(getState(), elementId), cols, getWidth);
    dispatch(updateTableElement({ id: elementId, tableContent }));
  }

  function startResize(press: MouseEvent) {
    const grid = gridRef.current;
    if (!grid || press.button !== 0) return;
    press.preventDefault();
    press.stopPropagation();

    const pixelsPerUnit = grid.getBoundingClientRect().width / sum(table.colWidthsGU);
    let getWidth: (() => number) | undefined;
    grid.classList.add('col-resizing');
    followPointer({
      onMove({ clientX }) {
        const change = Math.round((clientX - press.clientX) / pixelsPerUnit);
        if (change === 0 && !getWidth) return;
        getWidth = () => table.colWidthsGU[col] + change;
        setPreview(resizeColumns(table, cols, getWidth));
      },
      onEnd(isCompleted) {
        grid.classList.remove('col-resizing');
        setPreview(undefined);
        if (isCompleted && getWidth) save(getWidth);
      },
    });
  }

  /** Of a finger, the browser reports a press of the mouse only after a tap. */
  function startResizeByTouch(press: PointerEvent) {
    if (press.pointerType !== 'touch') return;
    preventFling(press);
    startResize(press);
  }

  function fitToContent() {
    const grid = gridRef.current;
    // The element's inset takes two pixels from the columns.
    if (grid) save((each) => clamp((measureColumn(grid, each) + 3) / gridSize, MAX_FITTED_WIDTH));
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a handle for the mouse or a finger
    <div
      className="ColumnResizeHandle"
      onMouseDown={startResize}
      onPointerDown={startResizeByTouch}
      onDoubleClick={fitToContent}
    />
  );
}
