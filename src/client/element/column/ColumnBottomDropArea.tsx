import { useRef } from 'react';
import { isTable } from '#common/elements/utils/elementTypeUtils.ts';
import { ListDropPreview } from '../../list/ListDropPreview.tsx';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { useElementDropTarget } from '../dnd/useElementDropTarget.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { COLUMN_BOTTOM_TARGET, type ColumnDropProps } from './columnDropTarget.ts';

type ColumnBottomDropAreaProps = ColumnDropProps & { onDoubleClick: () => void };

function DropArea({ onDoubleClick, ...props }: ColumnBottomDropAreaProps) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const { getState } = useAppStore();
  const { isHovered } = useElementDropTarget(COLUMN_BOTTOM_TARGET, { ...props, getState }, nodeRef);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has a shortcut of its own for a new note
    <div
      ref={nodeRef}
      className={classNames('ColumnBottomDropArea', { 'collapsed-hovered': isHovered && props.isCollapsed })}
      onDoubleClick={onDoubleClick}
    >
      {isHovered && !props.isCollapsed && <ListDropPreview />}
    </div>
  );
}

/** Takes drops for the end of the list: the foot of an expanded column, and all of a collapsed one. */
export function ColumnBottomDropArea(props: ColumnBottomDropAreaProps) {
  const lastId = props.childElementIds.at(-1);
  // A list that ends with a table has no foot: the table has controls of its own below its last row.
  const hasFoot = useAppSelector((state) => !!lastId && !isTable(getElementByIdSelector(state, { elementId: lastId })));
  return props.isEditable && (props.isCollapsed || hasFoot) ? <DropArea {...props} /> : null;
}
