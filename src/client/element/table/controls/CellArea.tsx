import type { ComponentProps } from 'react';
import type { Bounds } from '#common/table/tableCellSelectionUtils.ts';

export const getGridArea = ({ row, col }: Bounds) =>
  `${row.first + 1} / ${col.first + 1} / ${row.last + 2} / ${col.last + 2}`;

/** A box over a block of cells. The grid places it, so it follows every change of size unmeasured. */
export const CellArea = ({ bounds, className, style, ...props }: ComponentProps<'div'> & { bounds: Bounds }) => (
  <div {...props} className={`CellArea ${className}`} style={{ ...style, gridArea: getGridArea(bounds) }} />
);
