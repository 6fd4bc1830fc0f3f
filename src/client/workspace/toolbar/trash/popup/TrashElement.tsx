import { type MouseEvent, useId, useRef } from 'react';
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { useElementDragSource } from '#client/element/dnd/useElementDragSource.ts';
import { Element } from '#client/element/Element.tsx';
import { getSelectedElementIdSet } from '#client/element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getGridSize } from '#client/utils/grid/gridSizeSelector.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { restoreFromPanel } from '../store/trashActions.ts';

type TrashElementProps = {
  elementId: string;
  currentBoardId: string;
  onSelect: (elementId: string, event: MouseEvent) => void;
};

export function TrashElement({ elementId, currentBoardId, onSelect }: TrashElementProps) {
  const dispatch = useAppDispatch();
  const nodeId = useId();
  const nodeRef = useRef<HTMLDivElement>(null);
  const gridSize = useAppSelector(getGridSize);
  const isSelected = useAppSelector((state) => getSelectedElementIdSet(state).has(elementId));
  useElementDragSource({ elementId, nodeRef, canDrag: true });

  return (
    <div className="ListElement" data-list-element-id={elementId}>
      {/* biome-ignore lint/a11y: the selection only serves a drag; the keyboard has the button */}
      <div
        id={nodeId}
        ref={nodeRef}
        className="Element TrashElement"
        data-element-id={elementId}
        data-selected={isSelected || undefined}
        onClick={(event) => onSelect(elementId, event)}
      >
        <Element
          {...{ elementId, currentBoardId, gridSize }}
          permissions={PERMISSION_VALUES.OWNER}
          inList={IN_LIST_MODE.IN_LIST_TRASH}
          inTrash
          isPresentational
        />
      </div>
      <LinkButton
        className="restore-button"
        aria-describedby={nodeId}
        onClick={() => dispatch(restoreFromPanel(elementId))}
      >
        Restore
      </LinkButton>
    </div>
  );
}
