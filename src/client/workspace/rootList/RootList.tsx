import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { ElementType } from '#common/elements/elementTypes.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { SelectionMarquee } from '../../canvas/selection/SelectionMarquee.tsx';
import { createAndEditElement } from '../../element/actions/elementEditActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { useRenderListPlaceholders } from '../../element/elementPlaceholder/useRenderListPlaceholders.ts';
import { PopupBoardSectionFocusManager } from '../../element/selection/PopupBoardSectionFocusManager.tsx';
import { List } from '../../list/List.tsx';
import type { ListProps } from '../../list/listTypes.ts';
import { OrchestratedList } from '../../list/OrchestratedList.tsx';
import { startListMarquee } from '../../list/startListMarquee.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { WORKSPACE_SECTIONS } from '../workspaceConstants.ts';
import './RootList.scss';

type RootListProps = {
  title: string;
  titleClassName?: string;
  listClassName?: string;
  rootId: string;
  childIds: readonly string[];
  canDrop: ListProps['listCanDropFn'];
  /** Shown while the list is empty. */
  placeholder: ReactNode;
};

const INITIAL_RENDER_SIZE = 10;
const SECTION = WORKSPACE_SECTIONS.QUICK_NOTES;

/** The list of one of the user's root boards, in a popup. It is edited like a board's inbox. */
export function RootList({
  title,
  titleClassName,
  listClassName,
  rootId,
  childIds,
  canDrop,
  placeholder,
}: RootListProps) {
  const dispatch = useAppDispatch();
  const gridSize = useAppSelector(getGridSize);
  const permissions = useAppSelector((state) => getElementPermissions(state, { elementId: rootId }));
  const isEditing = useAppSelector(isCurrentlyEditing);
  const [isMarqueeActive, setIsMarqueeActive] = useState(false);
  const listRef = useRef<HTMLDivElement>(null);
  const placeholders = useRenderListPlaceholders(rootId);

  useEffect(() => {
    dispatch(refreshBoard({ boardId: rootId })).catch(ignoreFetchFailure);
  }, [dispatch, rootId]);

  // The first Escape ends the typing; only the next one closes the popup. One in a to-do's own popup closes that.
  function handleKeyDown(event: KeyboardEvent) {
    const isInList = event.target instanceof Node && event.currentTarget.contains(event.target);
    if (event.key !== 'Escape' || !isEditing || !isInList || isForInputMethod(event.nativeEvent)) return;
    event.stopPropagation();
    dispatch(finishCurrentEditing());
  }

  return (
    <PopupBoardSectionFocusManager section={SECTION} childElementIds={childIds}>
      <section className="RootList" aria-label={title} onKeyDown={handleKeyDown}>
        <h2 className={classNames('root-list-title', titleClassName)}>{title}</h2>
        <div
          className={classNames('RootScrollableList', listClassName, { 'selection-marquee-active': isMarqueeActive })}
          data-scrollable
          data-root-list-id={rootId}
        >
          <SelectionMarquee
            surfaceRef={listRef}
            start={startListMarquee}
            setSelectionMarqueeActive={setIsMarqueeActive}
          />
          <OrchestratedList childElementIds={childIds} initialRenderSize={INITIAL_RENDER_SIZE}>
            {(childElementIds) => (
              <List
                listId={rootId}
                currentBoardId={rootId}
                childElementIds={childElementIds}
                inListClass={IN_LIST_MODE.IN_LIST_QUICK_NOTES}
                listElementProps={{ gridSize, permissions, boardSection: SECTION }}
                listContainerRef={listRef}
                isEditable={canSave(permissions)}
                listCanDropFn={canDrop}
                placeholders={placeholders}
                placeholderComponent={<div className="root-list-placeholder">{placeholder}</div>}
                createShortcutCard={(card) =>
                  unlessRefused(() => dispatch(createAndEditElement({ ...card, elementType: ElementType.CARD_TYPE })))
                }
              />
            )}
          </OrchestratedList>
        </div>
      </section>
    </PopupBoardSectionFocusManager>
  );
}
