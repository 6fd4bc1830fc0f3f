import type { Action } from '#common/actions/actionTypes.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { stepThroughElements } from '../../canvas/keyboard/stepThroughElements.ts';
import { zoomIn, zoomOut, zoomReset, zoomToFit } from '../../canvas/zoom/zoomActions.ts';
import { openPopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { getGroupableSelection, groupSelectionInColumn } from '../../element/column/columnActions.ts';
import { createElementInView } from '../../element/dnd/creationDragActions.ts';
import { startAnnotationMode } from '../../element/drawing/annotation/annotationActions.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import {
  getSelectedElementsCount,
  getSingleSelectedElementId,
} from '../../element/selection/selectedElementsSelector.ts';
import { deselectAllElements, selectAllElements } from '../../element/selection/selectionActions.ts';
import { selectAllInInbox } from '../../inbox/inboxActions.ts';
import { getIsWorkingInInbox } from '../../inbox/inboxSelector.ts';
import {
  getSelectionListId,
  moveListSelection,
  selectAllInList,
  stepListSelection,
} from '../../list/listShortcutActions.ts';
import { isPlatformIos, isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { navigateToUrl } from '../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { navigateBack, navigateForward } from '../../routing/routingActions.ts';
import type { AppMiddlewareApi, AppThunk, RootState } from '../../store/storeTypes.ts';
import { toggleTheme } from '../../theme/themeActions.ts';
import { isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { decreaseGridSize, increaseGridSize } from '../../utils/grid/gridActions.ts';
import { bindKeys, type KeyBinding, typesCharacter } from '../../utils/keyboard/keyBindings.ts';
import { redoAction, undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { openSearch } from '../header/workspaceToolsHeader/boardSearch/searchPopupActions.ts';
import { isBlockedByTour } from '../onboarding/onboardingSelector.ts';
import { togglePresentationMode } from '../presentation/presentationActions.ts';
import { getIsEditingDisabled } from '../presentation/presentationSelector.ts';
import { getFocusedRootListId } from '../rootList/rootListSelector.ts';
import {
  ALIGNMENT_SIDE,
  type Arrangement,
  DISTRIBUTION_DIRECTION,
} from '../toolbar/components/selectionTools/arrangementTools/arrangementConstants.ts';
import { isEditableSelector } from '../workspaceSelector.ts';
import { handleEscape, handleReturn, handleSpace, typeIntoSelectedNote } from './editingShortcutActions.ts';
import {
  createNoteBelowSelection,
  createNoteBesideSelection,
  deleteByKey,
  duplicateSelectedElements,
  handleArrowKey,
  restackSelectedElements,
  toggleSelectedElementsLock,
} from './elementShortcutActions.ts';
import { dispatchNavigateDownHierarchy, dispatchNavigateUpHierarchy } from './navigationKeyboardShortcutActions.ts';
import { offControls, offPopups, onBoard, onBoardOffControls, withoutModal } from './shortcutConditions.ts';
import { openShortcutsModal, switchToDocumentTools, switchToTools, toggleInbox } from './workspaceShortcutActions.ts';

type Condition = (state: RootState, event: KeyboardEvent) => boolean;

type Shortcut = Pick<KeyBinding, 'keys' | 'whileTyping'> & {
  action: (event: KeyboardEvent) => Action | AppThunk;
  /** `onBoard` unless given. */
  when?: Condition;
  /** The action decides whether the browser gets the key. */
  keepDefault?: boolean;
};

const always: Condition = () => true;
const withoutNoteToTypeInto: Condition = (state, event) => onBoard(state, event) && !getSingleSelectedElementId(state);
const signedIn: Condition = (state, event) => withoutModal(state, event) && isCurrentUserAvailable(state);
const mayCreate: Condition = (state, event) => onBoard(state, event) && isEditableSelector(state);
const mayDraw: Condition = (state, event) =>
  withoutNoteToTypeInto(state, event) && !isBlockedByTour(state, '.DrawingTool');
const mayAddImage: Condition = (state, event) => mayCreate(state, event) && !isBlockedByTour(state, '.ImageTool');
const mayUndo: Condition = (state, event) => withoutModal(state, event) && !getIsEditingDisabled(state);
const inList: Condition = (state, event) => onBoard(state, event) && Boolean(getSelectionListId(state));
const inRootList: Condition = (state, event) =>
  withoutModal(state, event) && !isCurrentlyEditing(state) && Boolean(getFocusedRootListId(state));
const inInbox: Condition = (state, event) => onBoard(state, event) && getIsWorkingInInbox(state);

/** With one note selected, Alt and a letter may be a character to be typed into it. */
const withSeveralSelected: Condition = (state, event) => onBoard(state, event) && getSelectedElementsCount(state) > 1;

const inNoteText: Condition = (state, event) =>
  withoutModal(state, event) &&
  event.target instanceof Element &&
  Boolean(event.target.closest('.Card [contenteditable]'));

/** A title has no use for Tab. In other texts the key indents. */
const inTitle: Condition = (state, event) =>
  withoutModal(state, event) && event.target instanceof Element && Boolean(event.target.closest('.EditableTitle'));

const inOpenDocument: Condition = (_state, { target }) =>
  target instanceof Element && Boolean(target.closest('.DocumentModal'));

const commandOrCtrl = (...keys: string[]) => keys.flatMap((key) => [`command+${key}`, `ctrl+${key}`]);
const ARROWS = ['up', 'down', 'left', 'right'].flatMap((key) => [key, `shift+${key}`]);

const arranges = (keys: string[], arrangement: Arrangement): Shortcut => ({
  keys,
  when: withSeveralSelected,
  action: () => async (dispatch) => {
    const { arrangeSelectedElements } = await loadOnceServed(
      () => import('../toolbar/components/selectionTools/arrangementTools/arrangementActions.ts'),
    );
    dispatch(arrangeSelectedElements(arrangement));
  },
});

/** Creates an element in the middle of the view, as the toolbar's tool does for the keyboard. */
const createInView =
  (elementType: ElementType): AppThunk =>
  (dispatch, getState) => {
    const currentBoardId = getCurrentBoardId(getState());
    if (!currentBoardId) return;
    const onCreate = { selectOnCreate: true, editOnCreate: true };
    dispatch(
      createElementInView({ elementType, currentBoardId, ...onCreate, creationSource: ElementCreationSource.TOOLBAR }),
    );
  };

const createColumn = (): AppThunk => (dispatch, getState) =>
  dispatch(
    getGroupableSelection(getState()).length > 0 ? groupSelectionInColumn() : createInView(ElementType.COLUMN_TYPE),
  );

/** Its tool stands among those that create elements, which give way to the tools of a selection. */
const openImagePicker = (): AppThunk => (dispatch) => {
  dispatch(deselectAllElements());
  dispatch(openPopup(PopupId.IMAGE));
};

/** The first line whose keys and condition fit takes the key press. */
const getShortcuts = (
  isMac: boolean,
  mod = isMac ? 'command' : 'ctrl',
  create = isMac ? 'ctrl+command' : 'ctrl+alt',
): Shortcut[] => [
  { keys: ['backspace', 'del', 'command+del', 'command+backspace'], action: deleteByKey },
  { keys: ['alt+`'], action: toggleSelectedElementsLock },
  { keys: ['up', 'down', 'shift+up', 'shift+down'], action: stepListSelection, when: inList },
  { keys: ARROWS, action: handleArrowKey, keepDefault: true },
  { keys: ['tab', 'shift+tab'], action: stepThroughElements, keepDefault: true },
  { keys: ['tab', 'shift+tab'], action: stepThroughElements, when: inTitle, keepDefault: true, whileTyping: true },
  { keys: ['alt+f10'], action: switchToTools, when: withoutModal, whileTyping: true },
  { keys: ['alt+f10'], action: switchToDocumentTools, when: inOpenDocument, whileTyping: true },
  { keys: ['escape', 'shift+escape'], action: handleEscape, when: withoutModal, whileTyping: true },
  { keys: ['return'], action: handleReturn, when: onBoardOffControls },
  { keys: [`${mod}+z`], action: undoAction, when: mayUndo },
  { keys: [`${mod}+shift+z`, `${mod}+y`], action: redoAction, when: mayUndo },
  { keys: commandOrCtrl('a'), action: selectAllInInbox, when: inInbox },
  {
    keys: commandOrCtrl('a'),
    action: () => (dispatch, getState) => dispatch(selectAllInList(getFocusedRootListId(getState()))),
    when: inRootList,
  },
  { keys: commandOrCtrl('a'), action: selectAllElements },
  { keys: commandOrCtrl('d'), action: duplicateSelectedElements },
  { keys: commandOrCtrl('shift+up', 'shift+down'), action: moveListSelection, when: inList },
  { keys: commandOrCtrl('shift+up'), action: () => restackSelectedElements(true) },
  { keys: commandOrCtrl('shift+down'), action: () => restackSelectedElements(false) },
  { keys: [`${create}+n`], action: () => createInView(ElementType.CARD_TYPE), when: mayCreate },
  { keys: [`${create}+b`], action: () => createInView(ElementType.BOARD_TYPE), when: mayCreate },
  { keys: [`${create}+g`], action: createColumn, when: mayCreate },
  { keys: [`${create}+i`], action: openImagePicker, when: mayAddImage },
  { keys: commandOrCtrl('return'), action: createNoteBelowSelection },
  { keys: ['alt+return'], action: createNoteBesideSelection },
  { keys: ['alt+return'], action: createNoteBesideSelection, when: inNoteText, whileTyping: true },
  arranges(['alt+a'], ALIGNMENT_SIDE.LEFT),
  arranges(['alt+h'], ALIGNMENT_SIDE.CENTER_HORIZ),
  arranges(['alt+d'], ALIGNMENT_SIDE.RIGHT),
  arranges(['alt+w'], ALIGNMENT_SIDE.TOP),
  arranges(['alt+v'], ALIGNMENT_SIDE.CENTER_VERT),
  arranges(['alt+s'], ALIGNMENT_SIDE.BOTTOM),
  arranges(commandOrCtrl('alt+h'), DISTRIBUTION_DIRECTION.HORIZONTAL),
  arranges(commandOrCtrl('alt+v'), DISTRIBUTION_DIRECTION.VERTICAL),
  { keys: commandOrCtrl('\\'), action: toggleInbox },
  { keys: ['/', 'shift+/', 'shift+?'], action: openShortcutsModal, when: withoutNoteToTypeInto },
  { keys: [`${mod}+f`], action: openSearch, when: signedIn, whileTyping: true },
  // In a text on a Mac, Control and F moves the caret.
  { keys: ['ctrl+f'], action: openSearch, when: signedIn },
  { keys: commandOrCtrl(','), action: () => navigateToUrl(ROUTE_PATHS.ACCOUNT_SETTINGS), when: signedIn },
  { keys: commandOrCtrl('shift+,'), action: decreaseGridSize, when: always, whileTyping: true },
  { keys: commandOrCtrl('shift+.'), action: increaseGridSize, when: always, whileTyping: true },
  { keys: commandOrCtrl('plus', 'shift+plus', '=', 'shift+='), action: zoomIn, when: withoutModal, whileTyping: true },
  { keys: commandOrCtrl('-'), action: zoomOut, when: withoutModal, whileTyping: true },
  { keys: commandOrCtrl('0'), action: zoomReset, when: withoutModal, whileTyping: true },
  { keys: ['d', 'p'], action: () => startAnnotationMode(), when: mayDraw },
  { keys: ['z'], action: zoomToFit, when: withoutNoteToTypeInto },
  { keys: commandOrCtrl('alt+p'), action: togglePresentationMode, when: withoutModal },
  { keys: commandOrCtrl('shift+d'), action: toggleTheme, when: always },
  { keys: isMac ? [] : ['ctrl+['], action: navigateBack, when: always, whileTyping: true },
  { keys: isMac ? [] : ['ctrl+]'], action: navigateForward, when: always, whileTyping: true },
  { keys: commandOrCtrl('u'), action: dispatchNavigateUpHierarchy },
  { keys: commandOrCtrl('shift+u'), action: dispatchNavigateDownHierarchy },
  { keys: ['space'], action: handleSpace, when: offControls },
  // Everything is saved as it happens; the browser's "Save page" would only be in the way.
  { keys: commandOrCtrl('s'), action: () => () => {}, when: always, whileTyping: true },
  {
    keys: typesCharacter,
    action: typeIntoSelectedNote,
    when: (state, event) =>
      withoutModal(state, event) && offPopups(state, event) && (event.key !== ' ' || isCurrentlyEditing(state)),
    keepDefault: true,
  },
];

/** Answers the function that unbinds them. */
export function bindShortcuts({ dispatch, getState }: AppMiddlewareApi): () => void {
  const toBinding = ({ keys, action, when = onBoard, keepDefault, whileTyping }: Shortcut): KeyBinding => ({
    keys,
    whileTyping,
    when: (event) => when(getState(), event),
    handle(event) {
      if (!keepDefault) event.preventDefault();
      unlessRefused(() => dispatch(action(event)));
    },
  });
  const platform = getPlatformDetailsSelector(getState());
  return bindKeys(getShortcuts(isPlatformMac(platform) || isPlatformIos(platform)).map(toBinding));
}
