import { noop, range } from 'es-toolkit';
import { type MouseEvent, memo, type ReactNode, type RefObject, useEffect, useState } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import { getColName } from '#common/table/formula/cellNames.ts';
import { getTableSize } from '#common/table/tableCellDataPropertyUtils.ts';
import {
  getBounds,
  getCurrentRange,
  getStartCell,
  getWholeLinesRange,
  isInSpan,
  isWholeLines,
  type Span,
  toggleRange,
} from '#common/table/tableCellSelectionUtils.ts';
import type { CellCoords, CellSelectionRange, TableAxis } from '#common/table/tableTypes.ts';
import { isPickingReference } from '../cellEditor/FormulaReferences.tsx';
import { selectCells } from '../tableActions.ts';
import { moveTableLines } from '../tableOperations.ts';
import { CellArea, getGridArea } from './CellArea.tsx';
import { ColumnResizeHandle, type ColumnResizeProps } from './ColumnResizeHandle.tsx';
import { followPointerOverCells, getCellAtPoint } from './gridPointer.ts';

type TableHeaderProps = {
  axis: TableAxis;
  index: number;
  area: string;
  isTouched: boolean;
  isSelected: boolean;
  pressRef: RefObject<(event: MouseEvent, index: number) => void>;
  children?: ReactNode;
};

/** A long table has hundreds of headers, and a key changes two. */
const TableHeader = memo(function TableHeader({ axis, index, area, pressRef, children, ...state }: TableHeaderProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has keys for both
    // biome-ignore lint/a11y/useKeyWithClickEvents: the click does nothing
    <div
      className={classNames('CellArea TableHeader', `${axis}-header`, {
        touched: state.isTouched,
        selected: state.isSelected,
      })}
      style={{ gridArea: area }}
      onMouseDown={(event) => pressRef.current(event, index)}
      // Chromium gives a tap beside something that takes clicks to that, here the cells, unless this takes them too.
      onClick={noop}
    >
      {axis === 'col' ? getColName(index) : index + 1}
      {children}
    </div>
  );
});

const withChange = (rows: ReadonlySet<number>, row: number, isAdded: boolean) => {
  const changed = new Set(rows);
  if (isAdded) changed.add(row);
  else changed.delete(row);
  return changed;
};

/** The rows of a long table that the browser leaves out for now. Their numbers would cost as much as those in view. */
function useSkippedRows(axis: TableAxis, gridRef: RefObject<Element | null>) {
  const [skipped, setSkipped] = useState<ReadonlySet<number>>(new Set());
  useEffect(() => {
    if (axis === 'col') return;
    const listening = new AbortController();
    const follow = (event: Event) => {
      const row = Number((event.target as HTMLElement).style.gridRowStart) - 1;
      setSkipped((rows) => withChange(rows, row, (event as ContentVisibilityAutoStateChangeEvent).skipped));
    };
    gridRef.current?.addEventListener('contentvisibilityautostatechange', follow, { signal: listening.signal });
    return () => listening.abort();
  }, [axis, gridRef]);
  return skipped;
}

type TableHeadersProps = ColumnResizeProps & { axis: TableAxis; selections: CellSelectionRange[] };

/** The names of the columns, or the numbers of the rows. A drag selects lines, or moves those that are selected. */
export function TableHeaders({ axis, selections, ...props }: TableHeadersProps) {
  const { elementId, table, gridRef } = props;
  const dispatch = useAppDispatch();
  const [landing, setLanding] = useState<{ index: number; side: 'before' | 'after' }>();
  const size = getTableSize(table.data);
  const skippedRows = useSkippedRows(axis, gridRef);
  const shownLines = range(size[axis]).filter((index) => !skippedRows.has(index));

  const current = getCurrentRange(selections);
  const getLineBounds = (index: number) => getBounds(getWholeLinesRange(axis, index, index, size));
  const findRanges = (index: number) => selections.filter((each) => isInSpan(getBounds(each)[axis], index));
  const isWhollySelected = (index: number) => findRanges(index).some((each) => isWholeLines(each, axis));
  const selectedLines = range(size[axis]).filter(isWhollySelected);

  function startSelecting(grid: Element, start: CellCoords, press: MouseEvent) {
    const from = press.shiftKey ? getStartCell(current)[axis] : start[axis];
    const kept = hasCommandModifier(press) ? selections : [];
    const selectUpTo = (cell: CellCoords) =>
      dispatch(selectCells(elementId, toggleRange(kept, getWholeLinesRange(axis, from, cell[axis], size))));
    selectUpTo(start);
    if (press.button === 0) followPointerOverCells(grid, start, { onEnter: selectUpTo });
  }

  function startMoving(grid: Element, start: CellCoords, moved: Span) {
    let target = start[axis];
    followPointerOverCells(grid, start, {
      onEnter(cell) {
        target = cell[axis];
        setLanding(
          isInSpan(moved, target) ? undefined : { index: target, side: target < moved.first ? 'before' : 'after' },
        );
      },
      onEnd(isCompleted) {
        setLanding(undefined);
        if (!isCompleted) return;
        if (isInSpan(moved, target)) dispatch(selectCells(elementId, [getWholeLinesRange(axis, target, target, size)]));
        else
          dispatch(
            moveTableLines(elementId, axis, moved, target < moved.first ? target : moved.first + target - moved.last),
          );
      },
    });
  }

  const pressRef = useUpdatedRef((press: MouseEvent, index: number) => {
    const grid = gridRef.current;
    if (!grid || isPickingReference(grid) || (press.button !== 0 && isWhollySelected(index))) return;
    const start = { ...getCellAtPoint(grid, press), [axis]: index };
    const moves = selections.length === 1 && isWhollySelected(index) && !press.shiftKey && !hasCommandModifier(press);
    if (moves) startMoving(grid, start, getBounds(current)[axis]);
    else startSelecting(grid, start, press);
  });

  return (
    <>
      <div className={`TableHeaders ${axis}-headers`} style={{ gridRow: `1 / ${size.row + 1}` }}>
        {shownLines.map((index) => (
          <TableHeader
            key={index}
            axis={axis}
            index={index}
            area={getGridArea(getLineBounds(index))}
            isTouched={findRanges(index).length > 0}
            isSelected={isWhollySelected(index)}
            pressRef={pressRef}
          >
            {axis === 'col' && (
              <ColumnResizeHandle {...props} col={index} cols={isWhollySelected(index) ? selectedLines : [index]} />
            )}
          </TableHeader>
        ))}
      </div>
      {landing && <CellArea className={`landing ${axis}-${landing.side}`} bounds={getLineBounds(landing.index)} />}
    </>
  );
}
