// biome-ignore-all lint/a11y/useSemanticElements lint/a11y/useFocusableInteractive: a CSS grid, into which the controls are placed too
import { sum } from 'es-toolkit';
import { type CSSProperties, memo, type ReactNode, type Ref } from 'react';
import { isError } from '#common/table/formula/formulaValues.ts';
import { isCellTypeCheckbox, isFormulaCell } from '#common/table/tableCellDataPropertyUtils.ts';
import { type CellDisplay, getTableDisplay } from '#common/table/tableCellFormattingUtils.ts';
import type { CellCoords, TableContent, TableData } from '#common/table/tableTypes.ts';
import { shallowEqual } from '#common/utils/equality.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserLocale } from '../../user/userLocaleSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { TableCellView } from './TableCellView.tsx';

/** More than fit on a screen. */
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

/** An edit calculates all cells anew, but most rows then hold the same ones. */
const isSameRow = (before: TableRowProps, { cells, ...after }: TableRowProps) =>
  shallowEqual(before.cells, cells) && shallowEqual({ ...before, cells }, { ...after, cells });

const TableRow = memo(function TableRow({ cells, row, ...cellProps }: TableRowProps) {
  return (
    <div role="row" className="TableRow" style={{ gridRow: row + 1 }}>
      {cells.map((shown, col) => (
        <TableCellView key={col} row={row} col={col} {...getViewProps(shown, cellProps)} />
      ))}
    </div>
  );
}, isSameRow);

const TableRows = memo(function TableRows({ data, ...cellProps }: CellProps & { data: TableData }) {
  const locale = useAppSelector(getCurrentUserLocale);
  return (
    <div role="table" className="TableRows">
      {getTableDisplay(data, locale).map((cells, row) => (
        <TableRow key={row} row={row} cells={cells} {...cellProps} />
      ))}
    </div>
  );
});

type TableGridProps = CellProps & {
  table: TableContent;
  ref?: Ref<HTMLDivElement>;
  /** Placed by rows and columns, like the cells. */
  children?: ReactNode;
};

export function TableGrid({ table: { data, colWidthsGU }, ref, children, ...cellProps }: TableGridProps) {
  const style = {
    '--columns': colWidthsGU.map((width) => `minmax(0, ${Number(width)}fr)`).join(' '),
    '--natural-width': `${sum(colWidthsGU)}rem`,
  } as CSSProperties;

  return (
    <div className="TableScroller">
      <div ref={ref} className={classNames('TableGrid', { long: data.length > LONG_TABLE_ROW_COUNT })} style={style}>
        <TableRows data={data} {...cellProps} />
        {children}
      </div>
    </div>
  );
}
