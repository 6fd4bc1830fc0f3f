import { type MouseEventHandler, useRef } from 'react';
import { DropHoverType } from '#common/elements/elementConstants.ts';
import { Button } from '../components/buttons/Button.tsx';
import { currentBoardInboxActivityCountSelector } from '../element/activity/boardActivitySelector.ts';
import { TextActivityIndicator } from '../element/activity/TextActivityIndicator.tsx';
import { inboxDropResultFn } from '../element/dnd/boardDropResults.ts';
import { type DropTargetConfig, useElementDropTarget } from '../element/dnd/useElementDropTarget.ts';
import { isListOutsideDrag } from '../list/dnd/listDropTargeting.ts';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import type { GetState } from '../store/storeTypes.ts';
import { classNames } from '../utils/classNames.ts';
import { isEditableSelector } from '../workspace/workspaceSelector.ts';
import type { InboxListProps } from './InboxScrollableList.tsx';
import { inboxCanDrop } from './inboxCanDrop.ts';
import './InboxClosed.scss';

const TAB_TARGET: DropTargetConfig<{ currentBoardId: string; isEditable: boolean; getState: GetState }> = {
  // Like a board, the tab swallows what is dropped on it.
  hoverType: DropHoverType.BOARD,
  takesFiles: true,
  canDrop: (props, monitor) =>
    inboxCanDrop(props, monitor) && isListOutsideDrag(props.getState(), props.currentBoardId, monitor),
  drop: ({ currentBoardId }, monitor, node) => inboxDropResultFn({ element: { id: currentBoardId } }, monitor, node),
};

export function InboxClosed({
  currentBoardId,
  inboxElementIds,
  onOpen,
}: InboxListProps & { onOpen: MouseEventHandler }) {
  const buttonRef = useRef<HTMLButtonElement>(null);
  const { getState } = useAppStore();
  const isEditable = useAppSelector(isEditableSelector);
  const { isHovered } = useElementDropTarget(TAB_TARGET, { currentBoardId, isEditable, getState }, buttonRef);
  const count = inboxElementIds.length;
  const activityCount = useAppSelector(currentBoardInboxActivityCountSelector);

  return (
    <Button
      ref={buttonRef}
      className={classNames('InboxClosed', { empty: count === 0, 'can-drop': isHovered })}
      aria-expanded={false}
      onClick={onOpen}
    >
      <span className="upright">
        Unsorted {count > 0 && <span className="inbox-count">{count}</span>}
        {activityCount > 0 && <TextActivityIndicator>{activityCount}</TextActivityIndicator>}
      </span>
    </Button>
  );
}
