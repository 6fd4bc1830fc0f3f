import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { type ContextMenuRows, MENU_DIVIDER } from '../../components/contextMenu/contextMenuTypes.ts';
import type { IconName } from '../../components/icons/iconSets.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import type { AppMiddlewareApi } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getOpenBoardLabel } from '../contextMenu/getOpenBoardLabel.ts';

/** `boardId` differs from `elementId` where the favourite is a shortcut. */
type Favourite = { elementId: string; boardId: string; onRename: () => void };

export function getFavouriteMenuEntries(
  { dispatch, getState }: AppMiddlewareApi,
  { elementId, boardId, onRename }: Favourite,
): ContextMenuRows {
  const user = getCurrentUser(getState());
  const favouritesId = user.get('favouriteBoardsRootId');
  const movesTo = (label: string, icon: IconName, listId?: string) =>
    listId && {
      label,
      icon,
      onSelect: () => dispatch(moveElements({ moves: [{ id: elementId, location: buildListLocation({ listId }) }] })),
    };

  return [
    {
      label: getOpenBoardLabel(),
      icon: 'context-menu-open',
      onSelect: () => dispatch(navigateToBoard({ boardId, newTab: true })),
    },
    canSave(getElementPermissions(getState(), { elementId: boardId })) && {
      label: 'Rename',
      icon: 'edit',
      onSelect: onRename,
    },
    MENU_DIVIDER,
    movesTo('Move to Home', 'save-workspace-arrow', user.get('rootBoardId')),
    movesTo('Move to archive', 'nav-archive', user.get('archiveRootId')),
    favouritesId && {
      label: 'Move to trash',
      icon: 'context-menu-trash',
      isFatal: true,
      onSelect: () => dispatch(moveElementsToTrash({ currentBoardId: favouritesId, elementId })),
    },
  ];
}
