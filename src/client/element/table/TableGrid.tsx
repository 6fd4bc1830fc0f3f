// biome-ignore-all lint/a11y/useSemanticElements lint/a11y/useFocusableInteractive: a CSS grid, into which the controls are placed too
import {
  memo,
  type ReactNode,
  type Ref,
  type RefObject,
  useEffect,
  useMemo,
  useReducer,
  useRef,
  useState,
} from 'react';
import type { InListMode } from '#common/inList/listTypes.ts';
import { calculatedTables } from '#common/table/calculatedTables.ts';
import { isError } from '#common/table/formula/formulaValues.ts';
import { getTableSize, isCellTypeCheckbox, isFormulaCell } from '#common/table/tableCellDataPropertyUtils.ts';
import { type CellDisplay, getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import type { CellCoords, TableContent } from '#common/table/tableTypes.ts';
import { shallowEqual } from '#common/utils/equality.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserLocale } from '../../user/userLocaleSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { TableCellView } from './TableCellView.tsx';
import { getColumnStyle } from './tableColumnStyle.ts';
import { getCellSelections, getTable } from './tableSelector.ts';

/** More rows than fit on a screen. */
const LONG_TABLE_ROW_COUNT = 40;

type CellProps = { filterQuery?: string; onToggle?: (coords: CellCoords) => void };

function getViewProps({ cell, result, text, format, alignment }: CellDisplay, { filterQuery, onToggle }: CellProps) {
  const isCheckbox = isCellTypeCheckbox(cell) && typeof result === 'boolean';
  return {
    ...{ cell, text, alignment, filterQuery },
    isNumber: !!format,
    error: isError(result) ? result.message : undefined,
    isChecked: isCheckbox ? result : undefined,
    onToggle: isFormulaCell(cell) ? undefined : onToggle,
  };
}

type TableRowProps = CellProps & { cells: CellDisplay[]; row: number };
type RowCellsProps = TableRowProps & { isOutOfView: boolean };

/**
 * An edit leaves most rows the cells that they had. A row out of view keeps them anyway, as it need not be up to date.
 */
const showsEnough = (
  { cells: shown, isOutOfView: _wasOutOfView, ...before }: RowCellsProps,
  { cells, isOutOfView, ...after }: RowCellsProps,
) => (isOutOfView || shallowEqual(shown, cells)) && shallowEqual(before, after);

const RowCells = memo(function RowCells({ cells, row, ...cellProps }: RowCellsProps) {
  return cells.map((shown, col) => <TableCellView key={col} row={row} col={col} {...getViewProps(shown, cellProps)} />);
}, showsEnough);

/** Whether the browser leaves out what is in an element, because it is too far from what is seen of the page. */
function useIsSkipped(ref: RefObject<HTMLElement | null>) {
  const [isSkipped, setIsSkipped] = useState(false);
  useEffect(() => {
    const listening = new AbortController();
    const follow = (event: Event) => setIsSkipped((event as ContentVisibilityAutoStateChangeEvent).skipped);
    ref.current?.addEventListener('contentvisibilityautostatechange', follow, { signal: listening.signal });
    return () => listening.abort();
  }, [ref]);
  return isSkipped;
}

const TableRow = memo(function TableRow({ isEditing, ...props }: TableRowProps & { isEditing?: boolean }) {
  const ref = useRef<HTMLDivElement>(null);
  const isSkipped = useIsSkipped(ref);
  return (
    <div ref={ref} role="row" className="TableRow" style={{ gridRow: props.row + 1 }}>
      <RowCells {...props} isOutOfView={!!isEditing && isSkipped} />
    </div>
  );
});

type TableRowsProps = CellProps & { rows: CellDisplay[][]; isEditing?: boolean };

const TableRows = memo(function TableRows({ rows, ...rowProps }: TableRowsProps) {
  return (
    <div role="table" className="TableRows">
      {rows.map((cells, row) => (
        <TableRow key={row} row={row} cells={cells} {...rowProps} />
      ))}
    </div>
  );
});

type TableScrollerProps = { elementId: string; isEditing?: boolean; children: ReactNode };

/** The scroller's classes tell the style sheet where the selection reaches the table's end. */
function TableScroller({ elementId, isEditing, children }: TableScrollerProps) {
  const end = useAppSelector((state) => {
    if (!isEditing) return undefined;
    const selections = getCellSelections(state, elementId);
    const { row, col } = getTableSize(getTable(state, elementId).data);
    const isAt = (startPlace: number, endPlace: number, last: number) =>
      selections.some((range) => range[startPlace] === last || range[endPlace] === last);
    return { 'is-selected-last-row': isAt(0, 2, row - 1), 'is-selected-last-col': isAt(1, 3, col - 1) };
  }, shallowEqual);
  return <div className={classNames('TableScroller HotTable', end)}>{children}</div>;
}

/** Looks each minute whether a new day has begun, where a formula asks for the day. */
function useRedrawEachDay({ data }: TableContent) {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const asksForDay = calculatedTables.get(data)?.day !== undefined;
  useEffect(() => {
    const timer = asksForDay ? setInterval(redraw, MINUTE) : undefined;
    return () => clearInterval(timer);
  }, [asksForDay]);
}

type TableGridProps = CellProps & {
  elementId: string;
  table: TableContent;
  inList?: InListMode;
  isEditing?: boolean;
  ref?: Ref<HTMLDivElement>;
  /** The children are placed by rows and columns, like the cells. */
  children?: ReactNode;
};

export function TableGrid({ elementId, table, inList, ref, children, ...cellProps }: TableGridProps) {
  const { data, colWidthsGU } = table;
  const locale = useAppSelector(getCurrentUserLocale);
  const rows = getTableDisplay(data, locale);
  useRedrawEachDay(table);
  const style = useMemo(() => getColumnStyle(rows, colWidthsGU, !!inList), [rows, colWidthsGU, inList]);

  return (
    <TableScroller elementId={elementId} isEditing={cellProps.isEditing}>
      <div
        ref={ref}
        className={classNames('TableGrid HotTableLib', { long: data.length > LONG_TABLE_ROW_COUNT })}
        style={style}
      >
        <TableRows rows={rows} {...cellProps} />
        {children}
      </div>
    </TableScroller>
  );
}
