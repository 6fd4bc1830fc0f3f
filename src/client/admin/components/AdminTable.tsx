import type { ReactNode } from 'react';

type AdminTableProps<Row> = {
  rows: readonly Row[];
  getKey: (row: Row) => string;
  /** By heading: what a row shows in that column. */
  columns: Record<string, (row: Row) => ReactNode>;
};

export const AdminTable = <Row,>({ rows, getKey, columns }: AdminTableProps<Row>) => (
  <table className="AdminTable">
    <thead>
      <tr>
        {Object.keys(columns).map((heading) => (
          <th key={heading}>{heading}</th>
        ))}
      </tr>
    </thead>
    <tbody>
      {rows.map((row) => (
        <tr key={getKey(row)}>
          {Object.entries(columns).map(([heading, getCell]) => (
            <td key={heading}>{getCell(row)}</td>
          ))}
        </tr>
      ))}
    </tbody>
  </table>
);
