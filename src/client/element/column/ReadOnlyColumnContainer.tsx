import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { EmptyListPlaceholder } from '../../list/EmptyListPlaceholder.tsx';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { Column } from './Column.tsx';
import { ColumnOrchestratedList } from './ColumnOrchestratedList.tsx';
import { useColumnChildIds } from './useColumnChildIds.ts';

export function ReadOnlyColumnContainer(props: ElementViewProps) {
  const childElementIds = useColumnChildIds(props.elementId);
  const listElement =
    childElementIds.length > 0 ? (
      <ColumnOrchestratedList {...props} childElementIds={childElementIds} isPresentational />
    ) : (
      <EmptyListPlaceholder isHovered={false} />
    );

  return <Column {...props} titleElement={getTitle(props.element)} listElement={listElement} />;
}
