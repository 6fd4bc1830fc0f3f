import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';

type AdminTableProps<Row> = {
  className?: string;
  rows: readonly Row[];
  getKey: (row: Row) => string;
  getRowClass?: (row: Row) => string | undefined;
  /** What a row shows in each column, by the column's heading. */
  columns: Record<string, (row: Row) => ReactNode>;
};

export const AdminTable = <Row,>({ className, rows, getKey, getRowClass, columns }: AdminTableProps<Row>) => (
  <table className={classNames('AdminTable', className)}>
    <thead>
      <tr>
        {Object.keys(columns).map((heading) => (
          <th key={heading}>{heading}</th>
        ))}
      </tr>
    </thead>
    <tbody>
      {rows.map((row) => (
        <tr key={getKey(row)} className={getRowClass?.(row)}>
          {Object.entries(columns).map(([heading, getCell]) => (
            <td key={heading}>{getCell(row)}</td>
          ))}
        </tr>
      ))}
    </tbody>
  </table>
);
