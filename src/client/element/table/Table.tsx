import { sum } from 'es-toolkit';
import type { ReactNode, Ref } from 'react';
import { getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import type { CellCoords, TableContent } from '#common/table/tableTypes.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { TableGrid } from './TableGrid.tsx';
import { TableTitleEditor } from './TableTitleEditor.tsx';
import './Table.scss';

/** With the view's props alone, the table is read-only. */
type TableProps = ElementViewProps &
  Partial<ElementContainerProps> & {
    /** The table shown in place of the stored one while something is dragged. */
    preview?: TableContent;
    gridRef?: Ref<HTMLDivElement>;
    controls?: ReactNode;
    onToggle?: (coords: CellCoords) => void;
    children?: ReactNode;
  };

export function Table({ preview, gridRef, controls, onToggle, children, ...props }: TableProps) {
  const table = preview ?? readTable(props.element);

  return (
    <ElementSheet {...props} baseClass="Table" tempSize={preview && { width: sum(preview.colWidthsGU) }}>
      {getShowTitle(props.element) && <TableTitleEditor {...props} />}
      <TableGrid
        ref={gridRef}
        elementId={props.elementId}
        table={table}
        inList={props.inList}
        isEditing={props.isEditing}
        filterQuery={props.filterQuery}
        onToggle={onToggle}
      >
        {controls}
      </TableGrid>
      <Caption {...props} />
      {children}
    </ElementSheet>
  );
}
