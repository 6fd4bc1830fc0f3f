import { type MouseEvent, useRef, useState } from 'react';
import { ElementType } from '#common/elements/elementTypes.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { analyticsEvent } from '../analytics/analyticsGateway.ts';
import { BoardEdge } from '../canvas/keyboard/BoardEdge.tsx';
import { SelectionMarquee } from '../canvas/selection/SelectionMarquee.tsx';
import { Icon } from '../components/icons/Icon.tsx';
import { createAndEditElement } from '../element/actions/elementEditActions.ts';
import { unlessRefused } from '../element/actions/RefusedEditError.ts';
import { useRenderListPlaceholders } from '../element/elementPlaceholder/useRenderListPlaceholders.ts';
import { releaseAll } from '../element/selection/selectionActions.ts';
import { List } from '../list/List.tsx';
import { OrchestratedList } from '../list/OrchestratedList.tsx';
import { isOnEmptyList, startListMarquee } from '../list/startListMarquee.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { classNames } from '../utils/classNames.ts';
import { getGridSize } from '../utils/grid/gridSizeSelector.ts';
import { getCurrentBoardPermissions } from '../utils/permissions/permissionsSelector.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';
import { blockTemplateInteractionSelector, isEditableSelector } from '../workspace/workspaceSelector.ts';
import { inboxCanDrop } from './inboxCanDrop.ts';
import { useInboxReturnState } from './useInboxReturnState.ts';

export type InboxListProps = { currentBoardId: string; inboxElementIds: readonly string[] };

/** The increment is large because what lies beyond the first batch is drawn as placeholders. */
const RENDER_INCREMENT = 250;

const EmptyInboxPlaceholder = () => (
  <div className="EmptyInboxPlaceholder">
    <div className="inbox-placeholder-content">
      <Icon name="inbox-empty" />
      <p className="tip">
        A place to put things while you decide
        <br /> where they should go
      </p>
    </div>
  </div>
);

export function InboxScrollableList({ currentBoardId, inboxElementIds }: InboxListProps) {
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(getGridSize);
  const permissions = useAppSelector(getCurrentBoardPermissions);
  const isEditable = useAppSelector(isEditableSelector);
  const isInteractionBlocked = useAppSelector(blockTemplateInteractionSelector);
  const [selectionMarqueeActive, setSelectionMarqueeActive] = useState(false);
  const listRef = useRef<HTMLDivElement>(null);
  const placeholders = useRenderListPlaceholders(currentBoardId);
  const releaseHeight = useInboxReturnState(currentBoardId, listRef);

  const handleMouseDown = (event: MouseEvent) => {
    if (isOnEmptyList(event, listRef.current)) dispatch(releaseAll(event));
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same for the keyboard
    <div
      className={classNames('InboxScrollableList', { 'selection-marquee-active': selectionMarqueeActive })}
      data-scrollable
      inert={isInteractionBlocked}
      onMouseDown={handleMouseDown}
    >
      {isEditable && (
        <SelectionMarquee
          surfaceRef={listRef}
          start={startListMarquee}
          setSelectionMarqueeActive={setSelectionMarqueeActive}
        />
      )}
      <BoardEdge edge="start" isInInbox />
      <OrchestratedList
        childElementIds={inboxElementIds}
        initialRenderSize={placeholders.getInitialRenderSize(inboxElementIds)}
        renderIncrement={RENDER_INCREMENT}
        onOrchestrationEnd={releaseHeight}
      >
        {(childElementIds) => (
          <List
            listId={currentBoardId}
            currentBoardId={currentBoardId}
            childElementIds={childElementIds}
            inListClass={IN_LIST_MODE.IN_LIST_UNSORTED_NOTES}
            listElementProps={{ gridSize, permissions, boardSection: WORKSPACE_SECTIONS.INBOX }}
            listContainerRef={listRef}
            isEditable={isEditable}
            listCanDropFn={inboxCanDrop}
            placeholders={placeholders}
            placeholderComponent={<EmptyInboxPlaceholder />}
            createShortcutCard={(card) =>
              unlessRefused(() => {
                dispatch(createAndEditElement({ ...card, elementType: ElementType.CARD_TYPE }));
                analyticsEvent('moved-element-to-unsorted-note');
              })
            }
          />
        )}
      </OrchestratedList>
      <BoardEdge edge="end" isInInbox />
    </div>
  );
}
