import { clamp, sum } from 'es-toolkit';
import type { MouseEvent, RefObject } from 'react';
import { resizeColumn } from '#common/table/tableSizeUtils.ts';
import type { TableContent } from '#common/table/tableTypes.ts';
import { useAppDispatch } from '../../../store/storeHooks.ts';
import { operateOnTable } from '../tableOperations.ts';
import { followMouse, getRowNodes } from './gridPointer.ts';

/** In grid units. A long text is to wrap. */
const MAX_FITTED_WIDTH = 60;

export type ColumnResizeProps = {
  elementId: string;
  table: TableContent;
  gridSize: number;
  gridRef: RefObject<HTMLElement | null>;
  setPreview: (table?: TableContent) => void;
};

/** In pixels at zoom 1: what the column's widest text needs on one line. */
function measureColumn(grid: Element, col: number) {
  const cells = getRowNodes(grid).map((row) => row.children[col] as HTMLElement);
  for (const cell of cells) cell.style.width = 'max-content';
  const widest = Math.max(...cells.map((cell) => cell.offsetWidth));
  for (const cell of cells) cell.style.width = '';
  return widest;
}

export function ColumnResizeHandle({
  col,
  elementId,
  table,
  gridSize,
  gridRef,
  setPreview,
}: ColumnResizeProps & { col: number }) {
  const dispatch = useAppDispatch();

  const save = (width: number) =>
    dispatch(operateOnTable(elementId, (now) => ({ tableContent: resizeColumn(now.table, col, width) })));

  function startResize(press: MouseEvent) {
    if (!gridRef.current || press.button !== 0) return;
    press.preventDefault();
    press.stopPropagation();

    const pixelsPerUnit = gridRef.current.getBoundingClientRect().width / sum(table.colWidthsGU);
    let width: number | undefined;
    followMouse({
      onMove({ clientX }) {
        const change = Math.round((clientX - press.clientX) / pixelsPerUnit);
        if (change === 0 && width === undefined) return;
        width = table.colWidthsGU[col] + change;
        setPreview(resizeColumn(table, col, width));
      },
      onEnd(isCompleted) {
        setPreview(undefined);
        if (isCompleted && width !== undefined) save(width);
      },
    });
  }

  function fitToContent() {
    // The element's inset takes two pixels from the columns.
    if (gridRef.current) save(clamp((measureColumn(gridRef.current, col) + 3) / gridSize, MAX_FITTED_WIDTH));
  }

  // biome-ignore lint/a11y/noStaticElementInteractions: a handle for the mouse
  return <div className="ColumnResizeHandle" onMouseDown={startResize} onDoubleClick={fitToContent} />;
}
