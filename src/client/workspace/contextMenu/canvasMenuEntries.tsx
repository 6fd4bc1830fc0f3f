import { ElementType } from '#common/elements/elementTypes.ts';
import { isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { isFeatureEnabledForUser } from '#common/users/utils/userPropertyUtils.ts';
import {
  resetBoardBackgroundToDefault,
  updateCurrentBoardBackground,
} from '../../canvas/background/boardBackgroundActions.ts';
import { getIsDefaultBackground, getShowBoardGrid } from '../../canvas/background/boardBackgroundUtils.ts';
import { type ContextMenuRows, MENU_DIVIDER } from '../../components/contextMenu/contextMenuTypes.ts';
import type { IconName } from '../../components/icons/iconSets.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { createAndEditElement } from '../../element/actions/elementEditActions.ts';
import { addFiles } from '../../element/attachments/addFiles.ts';
import { selectAllElements } from '../../element/selection/selectionActions.ts';
import { createNewTaskList } from '../../element/taskList/taskCreationActions.ts';
import { selectAllInList } from '../../list/listShortcutActions.ts';
import { createPublicTemplate } from '../../templates/templateActions.ts';
import { getCurrentUser, getCurrentUserQuickNotesRootId } from '../../user/currentUserSelector.ts';
import { chooseFiles } from '../../utils/dom/chooseFiles.ts';
import { canPasteFromMenu, pasteFromMenu } from '../clipboard/pasteFromMenu.ts';
import { getPermissionsAround } from '../rootList/rootListSelector.ts';
import { openShortcutsModal } from '../shortcuts/workspaceShortcutActions.ts';
import { BoardBackgroundColorRow } from './colorRows.tsx';
import type { MenuContext } from './menuContext.ts';

export function getBackgroundEntries({ state, run, pickColor }: MenuContext): ContextMenuRows {
  const [board, user] = [getCurrentBoard(state), getCurrentUser(state)];
  const showGrid = getShowBoardGrid(board, user);

  return [
    { id: 'colors', view: <BoardBackgroundColorRow /> },
    { label: 'Choose Custom Color...', onSelect: () => pickColor('background') },
    MENU_DIVIDER,
    {
      label: 'Show Dot Grid',
      active: showGrid,
      onSelect: () => run(updateCurrentBoardBackground({ showGrid: !showGrid })),
    },
    MENU_DIVIDER,
    !getIsDefaultBackground(board, user) && {
      label: 'Revert to Default',
      onSelect: () => run(resetBoardBackgroundToDefault()),
    },
  ];
}

/** The menu of an empty place on the canvas or in the inbox. Who may only comment gets what that takes. */
export function getCanvasMenuEntries(context: MenuContext): ContextMenuRows {
  const { state, run, location } = context;
  if (!location) return [];

  const isOnCanvas = isLocationOnCanvas(location);
  const permissions = getPermissionsAround(state, { location });
  const canEdit = canWrite(permissions);
  const creates = (label: string, icon: IconName, elementType: ElementType) =>
    validateElementTypeEditPermission(permissions, elementType) && {
      label,
      icon,
      onSelect: () => run(createAndEditElement({ elementType, location })),
    };

  return [
    canPasteFromMenu(state, permissions) && {
      label: 'Paste',
      icon: 'context-menu-paste',
      shortcut: ['cmd', 'V'],
      onSelect: () => run(pasteFromMenu(location)),
    },
    {
      label: 'Select all',
      icon: 'context-menu-select-all',
      shortcut: ['cmd', 'A'],
      onSelect: () => run(isOnCanvas ? selectAllElements() : selectAllInList(location.parentId)),
    },
    MENU_DIVIDER,
    creates('New note', 'context-menu-card', ElementType.CARD_TYPE),
    canEdit && {
      label: 'New to-do list',
      icon: 'context-menu-task-list',
      onSelect: () => run(createNewTaskList({ location })),
    },
    creates('New link', 'context-menu-link', ElementType.LINK_TYPE),
    // The list of quick notes takes no boards.
    location.parentId !== getCurrentUserQuickNotesRootId(state) &&
      creates('New board', 'context-menu-board', ElementType.BOARD_TYPE),
    canEdit &&
      isFeatureEnabledForUser(ExperimentId.publicTemplateCreation, getCurrentUser(state)) && {
        label: 'New public template',
        icon: 'context-menu-board',
        onSelect: () => run(createPublicTemplate(location)),
      },
    isOnCanvas && creates('New column', 'context-menu-group', ElementType.COLUMN_TYPE),
    creates('New document', 'context-menu-document', ElementType.DOCUMENT_TYPE),
    creates('New table', 'context-menu-table', ElementType.TABLE_TYPE),
    isOnCanvas && creates('New comment', 'context-menu-comment', ElementType.COMMENT_THREAD_TYPE),
    canEdit && {
      label: 'Upload files...',
      icon: 'context-menu-upload',
      onSelect: () => chooseFiles((files) => run(addFiles({ files, location }))),
    },
    MENU_DIVIDER,
    canEdit &&
      isOnCanvas && {
        className: 'BoardBackgroundContextMenuItems',
        label: 'Change Board Background...',
        icon: 'context-menu-background',
        items: getBackgroundEntries(context),
      },
    {
      label: 'Keyboard shortcuts',
      icon: 'context-menu-keyboard',
      shortcut: ['/'],
      onSelect: () => run(openShortcutsModal()),
    },
  ];
}
