import { CURRENT_BOARD_HEADER_TITLE_EDITOR_KEY } from '#common/boards/boardConstants.ts';
import { getElementId, getParentId, isLocked } from '#common/elements/utils/elementPropertyUtils.ts';
import { canSave, canWrite, isOwner } from '#common/permissions/permissionUtil.ts';
import { isTemplateBoard } from '#common/templates/templateUtil.ts';
import { type ContextMenuRows, MENU_DIVIDER } from '../../components/contextMenu/contextMenuTypes.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { moveElementsToTrash } from '../../element/actions/elementTrashActions.ts';
import { isCurrentBoardRoot } from '../../element/board/boardSelector.ts';
import { startEditingElement } from '../../element/editing/currentlyEditingActions.ts';
import { navigateToBoard, navigateToUrl } from '../../routing/navigationActions.ts';
import { fillPath } from '../../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { convertBoardToTemplate, revertTemplateToBoard } from '../../templates/templateActions.ts';
import { getCurrentBoardPermissions, getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { askToLeaveBoard, canLeaveCurrentBoard } from '../header/currentBoardHeader/sharing/leaveBoardActions.ts';
import { getBackgroundEntries } from './canvasMenuEntries.tsx';
import type { MenuContext } from './menuContext.ts';

const trashCurrentBoard =
  (id: string, parentId: string): AppThunk =>
  (dispatch) => {
    dispatch(navigateToBoard({ boardId: parentId }));
    dispatch(moveElementsToTrash({ currentBoardId: parentId, elementIds: [id] }));
  };

/** The menu of the board on screen. Nobody reports a board of their own. */
export function getBoardMenuEntries(context: MenuContext): ContextMenuRows {
  const { state, run } = context;
  const board = getCurrentBoard(state);
  const id = getElementId(board);
  if (!id) return [];

  const permissions = getCurrentBoardPermissions(state);
  const canEdit = canWrite(permissions);
  const parentId = isCurrentBoardRoot(state) ? undefined : getParentId(board);
  const isMovable = parentId && !isLocked(board) && canWrite(getElementPermissions(state, { elementId: parentId }));

  return [
    canEdit && {
      label: 'Rename',
      icon: 'edit',
      onSelect: () => run(startEditingElement({ id, editorKey: CURRENT_BOARD_HEADER_TITLE_EDITOR_KEY })),
    },
    canEdit && {
      label: 'Change Board Background...',
      icon: 'context-menu-background',
      items: getBackgroundEntries(context),
    },
    parentId &&
      canSave(permissions) && {
        label: isTemplateBoard(board) ? 'Revert template to board' : 'Convert to template',
        icon: 'context-menu-convert',
        onSelect: () => run(isTemplateBoard(board) ? revertTemplateToBoard(id) : convertBoardToTemplate(id)),
      },
    MENU_DIVIDER,
    isMovable && {
      label: 'Move to trash',
      icon: 'context-menu-trash',
      isFatal: true,
      onSelect: () => run(trashCurrentBoard(id, parentId)),
    },
    MENU_DIVIDER,
    canLeaveCurrentBoard(state) && { label: 'Leave this board', onSelect: () => run(askToLeaveBoard()) },
    !isOwner(permissions) && {
      label: 'Report inappropriate content',
      onSelect: () => run(navigateToUrl(fillPath(ROUTE_PATHS.REPORT_CONTENT, { boardId: id }))),
    },
  ];
}
