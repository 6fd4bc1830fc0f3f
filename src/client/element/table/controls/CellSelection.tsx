import { type MouseEvent, type PointerEvent, type RefObject, useEffect, useRef, useState } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { preventFling } from '#client/utils/dom/touchEventUtil.ts';
import {
  type Bounds,
  boundsToRange,
  getBounds,
  getCurrentRange,
  getEndCell,
  getStartCell,
  isSingleCellSelection,
  toRange,
} from '#common/table/tableCellSelectionUtils.ts';
import { getFillBounds } from '#common/table/tableDataUtils.ts';
import type { CellCoords, CellSelectionRange } from '#common/table/tableTypes.ts';
import { selectCells } from '../tableActions.ts';
import { fillFromSelection } from '../tableOperations.ts';
import { CellArea } from './CellArea.tsx';
import { followPointerOverCells } from './gridPointer.ts';

type CellSelectionProps = { elementId: string; selections: CellSelectionRange[]; gridRef: RefObject<Element | null> };

/** The selected ranges, the cell that typing goes into, and the handle that fills further cells with them. */
export function CellSelection({ elementId, selections, gridRef }: CellSelectionProps) {
  const dispatch = useAppDispatch();
  const [filled, setFilled] = useState<Bounds>();
  const range = getCurrentRange(selections);

  function startFill({ button }: MouseEvent) {
    if (!gridRef.current || button !== 0) return;
    let target: Bounds | undefined;
    followPointerOverCells(gridRef.current, getEndCell(boundsToRange(getBounds(range))), {
      onEnter(cell) {
        target = getFillBounds(getBounds(range), cell);
        setFilled(target);
      },
      onEnd(isCompleted) {
        setFilled(undefined);
        if (isCompleted && target) dispatch(fillFromSelection(elementId, boundsToRange(target)));
      },
    });
  }

  /** A finger scrolls the board, so it needs the handle to select more than one cell. */
  function startExtending(event: PointerEvent) {
    if (!gridRef.current || event.pointerType !== 'touch') return;
    preventFling(event);
    followPointerOverCells(gridRef.current, getEndCell(range), {
      onEnter: (cell) => dispatch(selectCells(elementId, [toRange(getStartCell(range), cell)])),
    });
  }

  const className = isSingleCellSelection(selections) ? 'selected-range' : 'selected-range tinted';
  return (
    <>
      <CellArea className="current-cell" bounds={getBounds(toRange(getStartCell(range)))} />
      {selections.map((each, index) => (
        <CellArea key={index} className={className} bounds={getBounds(each)}>
          {selections.length === 1 && (
            // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has keys for both
            <div className="fill-handle" onMouseDown={startFill} onPointerDown={startExtending} />
          )}
        </CellArea>
      ))}
      {filled && <CellArea className="fill-target" bounds={filled} />}
    </>
  );
}

/** The outline of a row that comes with the first letter, and the cell that this goes into. The last row places both. */
export function NewRow({ row, col }: CellCoords) {
  const cellRef = useRef<HTMLDivElement>(null);
  useEffect(() => void cellRef.current?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' }), [row, col]);
  return (
    <>
      <div className="CellArea new-row" style={{ gridArea: `${row} / 1 / ${row + 1} / -1` }} />
      <CellArea ref={cellRef} className="new-row current-cell" bounds={getBounds(toRange({ row: row - 1, col }))} />
    </>
  );
}
