import type { ElementLike } from '#common/elements/elementModel.ts';
import { getSelectedTools } from '#common/elements/elementRegistry.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getCreator,
  getElementId,
  getElementIds,
  getElementType,
  getLinkedElementId,
  isLocked,
} from '#common/elements/utils/elementPropertyUtils.ts';
import {
  isAlias,
  isBoard,
  isBoardLike,
  isCard,
  isClone,
  isColumn,
  isDocument,
  isLine,
} from '#common/elements/utils/elementTypeUtils.ts';
import { canRead, canSave, canWrite } from '#common/permissions/permissionUtil.ts';
import { isTemplateBoard } from '#common/templates/templateUtil.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { type ContextMenuRows, MENU_DIVIDER } from '../../components/contextMenu/contextMenuTypes.ts';
import { isDebugEnabled } from '../../debug/debugUtil.ts';
import { editElement } from '../../element/actions/elementEditActions.ts';
import { createShortcut } from '../../element/alias/aliasActions.ts';
import { convertColumnToBoard, groupSelectionInColumn } from '../../element/column/columnActions.ts';
import { fitsInColumn } from '../../element/column/columnDropTarget.ts';
import { convertDocumentsToNotes, convertElementsToDocument } from '../../element/document/documentActions.ts';
import { getDrawingMenuEntries } from '../../element/drawing/drawingMenuEntries.ts';
import { getImageMenuEntries } from '../../element/image/imageMenuEntries.ts';
import { getLinkMenuEntries } from '../../element/link/linkMenuEntries.ts';
import { getSelectedElements, getSelectedRenderedElements } from '../../element/selection/selectedElementsSelector.ts';
import { navigateToBoard, navigateToElement } from '../../routing/navigationActions.ts';
import { convertBoardToTemplate, revertTemplateToBoard } from '../../templates/templateActions.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getElementsToSave } from '../clipboard/clipboardUtils.ts';
import { canPasteFromMenu, pasteFromMenu } from '../clipboard/pasteFromMenu.ts';
import { getFocusPermissions, getPermissionsAround } from '../rootList/rootListSelector.ts';
import {
  deleteSelectedElements,
  duplicateSelectedElements,
  getEditableSelection,
  toggleSelectedElementsLock,
} from '../shortcuts/elementShortcutActions.ts';
import { connectElementsWithLines } from '../toolbar/components/selectionTools/lineTools/connectElementsWithLines.ts';
import { TOOLBAR_TOOLS } from '../toolbar/config/toolbarToolConfig.ts';
import { SelectionColorRow } from './colorRows.tsx';
import { ElementModificationDetails } from './ElementModificationDetails.tsx';
import { cloneElement, duplicateAliasToBoard, saveFromMenu, stackAtEnd } from './elementMenuActions.ts';
import { getFileMenuEntries } from './fileMenuEntries.ts';
import { getOpenBoardLabel } from './getOpenBoardLabel.ts';
import type { MenuContext } from './menuContext.ts';

const hasColorTool = (element: ElementLike) =>
  getSelectedTools(getElementType(element)).some(({ id }) => id === TOOLBAR_TOOLS.COLOR.id);

const MAX_DEVELOPER_ENTRIES = 10;

/** Entries for debugging: each id writes its element to the console. */
const getDeveloperEntries = (selected: ElementLike[]): ContextMenuRows =>
  (isDebugEnabled() ? selected.slice(0, MAX_DEVELOPER_ENTRIES) : []).map((element) => ({
    className: 'dev-detail',
    label: `${getElementType(element)} ${getElementId(element)}`,
    onSelect: () => console.info(toPlainValue(element)),
  }));

/** The menu of the selected elements: one entry for each thing that can be done to them, behind its condition. */
export function getElementMenuEntries({ state, run, pickColor }: MenuContext): ContextMenuRows {
  const selected = getSelectedElements(state).toArray();
  if (selected.length === 0) return [];

  const canEdit = selected.every((element) => canWrite(getPermissionsAround(state, element)));
  const editable = getEditableSelection(state);
  const onCanvas = editable.filter(isElementOnCanvas);
  const movable = onCanvas.filter((element) => !isLocked(element));
  const willLock = movable.length > 0;

  // These are set only while one element is selected. `linkedId` is its own id, unless it is a shortcut or a clone.
  const single = selected.length === 1 ? selected[0] : undefined;
  const id = getElementId(single) ?? '';
  const linkedId = getLinkedElementId(single) ?? id;
  const linkedPermissions = getElementPermissions(state, { elementId: linkedId });

  return [
    isBoardLike(single) && {
      label: getOpenBoardLabel(),
      icon: 'context-menu-open',
      onSelect: () => run(navigateToBoard({ boardId: linkedId, newTab: true })),
    },
    isDocument(single) && {
      label: 'Open',
      icon: 'context-menu-open',
      onSelect: () => run(navigateToElement({ elementId: id })),
    },
    ...getFileMenuEntries(state, selected),
    ...getImageMenuEntries({ canEdit, run }, selected),
    ...getLinkMenuEntries({ canEdit, run }, single),
    ...getDrawingMenuEntries({ state, run }, single),
    MENU_DIVIDER,
    getElementsToSave(state, 'cut').length > 0 && {
      phoneId: 'cut',
      label: 'Cut',
      icon: 'context-menu-cut',
      shortcut: ['cmd', 'X'],
      onSelect: () => run(saveFromMenu('cut')),
    },
    getElementsToSave(state, 'copy').length > 0 && {
      phoneId: 'copy',
      label: 'Copy',
      icon: 'context-menu-copy',
      shortcut: ['cmd', 'C'],
      onSelect: () => run(saveFromMenu('copy')),
    },
    canPasteFromMenu(state, getFocusPermissions(state)) && {
      phoneId: 'paste',
      label: 'Paste',
      icon: 'context-menu-paste',
      shortcut: ['cmd', 'V'],
      onSelect: () => run(pasteFromMenu()),
    },
    canEdit && {
      phoneId: 'duplicate',
      label: 'Duplicate',
      icon: 'context-menu-duplicate',
      shortcut: ['cmd', 'D'],
      onSelect: () => run(duplicateSelectedElements()),
    },
    MENU_DIVIDER,
    canEdit &&
      (isBoardLike(single) || isColumn(single) || isDocument(single)) && {
        label: 'Rename',
        icon: 'edit',
        onSelect: () => run(editElement({ id })),
      },
    canEdit &&
      (isCard(single) || isClone(single)) &&
      canSave(linkedPermissions) && {
        label: 'Create synced copy',
        icon: 'context-menu-clone',
        onSelect: () => run(cloneElement(id)),
      },
    canEdit &&
      isBoardLike(single) && {
        label: 'Create shortcut',
        icon: 'context-menu-link',
        onSelect: () => run(createShortcut(id)),
      },
    canEdit &&
      isAlias(single) &&
      canRead(linkedPermissions) && {
        label: 'Duplicate as board',
        icon: 'context-menu-duplicate',
        onSelect: () => run(duplicateAliasToBoard(id)),
      },
    canEdit &&
      isBoard(single) &&
      canSave(linkedPermissions) && {
        label: isTemplateBoard(single) ? 'Revert template to board' : 'Convert to template',
        icon: 'context-menu-convert',
        onSelect: () => run(isTemplateBoard(single) ? revertTemplateToBoard(id) : convertBoardToTemplate(id)),
      },
    canEdit &&
      isColumn(single) && {
        label: 'Convert to board',
        icon: 'context-menu-convert',
        onSelect: () => run(convertColumnToBoard({ elementId: id })),
      },
    editable.length > 0 &&
      editable.every(isCard) && {
        label: 'Convert to document',
        icon: 'context-menu-convert',
        onSelect: () => run(convertElementsToDocument(getElementIds(editable))),
      },
    editable.length > 0 &&
      editable.every(isDocument) && {
        label: 'Convert to note',
        icon: 'context-menu-convert',
        onSelect: () => run(convertDocumentsToNotes(getElementIds(editable))),
      },
    canEdit &&
      !single &&
      movable.some(fitsInColumn) && {
        phoneId: 'group',
        label: 'Group into Column',
        icon: 'context-menu-group',
        onSelect: () => run(groupSelectionInColumn()),
      },
    canEdit &&
      onCanvas.filter((element) => !isLine(element)).length > 1 && {
        label: 'Connect with lines',
        icon: 'context-menu-connect',
        onSelect: () => run(connectElementsWithLines(getElementIds(onCanvas))),
      },
    canEdit &&
      getSelectedRenderedElements(state).every(hasColorTool) && {
        label: 'Color',
        icon: 'context-menu-color',
        items: [
          { id: 'colors', view: <SelectionColorRow /> },
          { label: 'Choose Custom Color...', onSelect: () => pickColor('selection') },
        ],
      },
    MENU_DIVIDER,
    movable.length > 0 && {
      phoneId: 'front',
      label: 'Bring to front',
      icon: 'context-menu-order-front',
      onSelect: () => run(stackAtEnd(movable, 'front')),
    },
    movable.length > 0 && {
      phoneId: 'back',
      label: 'Send to back',
      icon: 'context-menu-order-back',
      onSelect: () => run(stackAtEnd(movable, 'back')),
    },
    onCanvas.length > 0 && {
      phoneId: 'lock',
      label: willLock ? 'Lock position' : 'Unlock position',
      icon: 'context-menu-lock',
      shortcut: ['alt', '`'],
      onSelect: () => run(toggleSelectedElementsLock()),
    },
    MENU_DIVIDER,
    !editable.every(isLocked) && {
      phoneId: 'trash',
      label: 'Move to trash',
      icon: 'context-menu-trash',
      shortcut: ['del'],
      isFatal: true,
      onSelect: () => run(deleteSelectedElements()),
    },
    MENU_DIVIDER,
    ...getDeveloperEntries(selected),
    MENU_DIVIDER,
    selected.some(getCreator) && { id: 'details', view: <ElementModificationDetails elements={selected} /> },
  ];
}
