import { COLOR_SWATCH_COLOR_PICKER_EDITOR_KEY } from '#common/colorSwatches/colorSwatchesConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  isAnnotation,
  isCard,
  isColorSwatch,
  isCommentThread,
  isDocument,
  isLine,
  isTable,
} from '#common/elements/utils/elementTypeUtils.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { findEditedText, returnFocusToElement } from '../../canvas/keyboard/stepThroughElements.ts';
import { canShowCaption, captionKeyHandler } from '../../components/caption/captionKeyHandler.ts';
import { editElement } from '../../element/actions/elementEditActions.ts';
import { typeIntoDocument } from '../../element/document/typeIntoDocument.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId, isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { clearElementFilter } from '../../element/elementFilter/elementFilterActions.ts';
import { getIsElementFilterActive } from '../../element/elementFilter/elementFilterSelector.ts';
import {
  getSelectedElementsCount,
  getSelectedRenderedElements,
  getSingleSelectedElementId,
} from '../../element/selection/selectedElementsSelector.ts';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import { hasCellToTypeInto } from '../../element/table/tableSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { isTyping } from '../../utils/keyboard/keyBindings.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { cancelCut } from '../clipboard/clipboardActions.ts';
import { getHasPendingCut } from '../clipboard/clipboardSelectors.ts';
import { getEditableSelection } from './elementShortcutActions.ts';
import { handleNavigation, handleSpaceShortcutAction, isOpenable } from './navigationKeyboardShortcutActions.ts';

const getSingleSelected = (state: RootState) =>
  getSingleSelectedElementId(state) ? getSelectedRenderedElements(state).first() : undefined;

const getEditableId = (state: RootState) =>
  getSingleSelectedElementId(state) && getElementId(getEditableSelection(state)[0]);

/**
 * One press leaves the text, the next lets go of the selection and a cut, the next of a search. In any other field the
 * key is that field's.
 */
export const handleEscape =
  (event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    if (isCurrentlyEditing(getState())) {
      dispatch(finishCurrentEditing());
      return dispatch(returnFocusToElement());
    }
    if (isTyping(event)) return;
    // Here it only forgets that somebody has taken away what was being edited.
    dispatch(finishCurrentEditing());
    const holdsNothing = getSelectedElementsCount(getState()) === 0 && !getHasPendingCut(getState());
    if (holdsNothing && getIsElementFilterActive(getState())) return void dispatch(clearElementFilter());
    dispatch(deselectAllElements());
    if (getHasPendingCut(getState())) dispatch(cancelCut());
  };

/** A swatch need not show its value, or have room for it. */
const showsValue = (id = '') => !!document.getElementById(getDomElementId(id))?.querySelector('.color-value');

/**
 * Edits the one selected element. What has no text of its own on the board opens, as by a double click: an editor that never
 * comes would keep all further keys.
 */
export const handleReturn = (): AppThunk => (dispatch, getState) => {
  const element = getSingleSelected(getState());
  const id = getEditableId(getState());
  const editorKey = isColorSwatch(element) && !showsValue(id) ? COLOR_SWATCH_COLOR_PICKER_EDITOR_KEY : undefined;
  if (element && isOpenable(element) && !isDocument(element)) dispatch(handleNavigation(element));
  else if (id && !isAnnotation(element)) dispatch(editElement({ id, editorKey }));
};

/** In milliseconds. A space that is followed by a character so soon begins the text with it. */
const LEADING_SPACE_TIME = SECOND;

let lastSpaceTime = Number.NEGATIVE_INFINITY;

/** A space by itself opens what is selected, or lets the pointer move the board. */
export const handleSpace =
  (event: KeyboardEvent): AppThunk =>
  (dispatch) => {
    lastSpaceTime = event.timeStamp;
    if (!event.repeat) dispatch(handleSpaceShortcutAction());
  };

/** What is typed on a thread is the next comment. */
const hasMainText = (element: ImQVElement | undefined) => isCard(element) || isCommentThread(element);

/** Whether a character that is typed now goes into the one selected element. */
export function takesTypedText(state: RootState) {
  const element = getEditableId(state) ? getSingleSelected(state) : undefined;
  if (isTable(element)) return hasCellToTypeInto(state);
  return !!element && (hasMainText(element) || isDocument(element) || isLine(element) || canShowCaption(element));
}

/**
 * The text that is being edited takes the key, where its caret is, also when a popup has closed and left the focus on its
 * button. Space presses the text's tools, and the buttons beside it.
 */
function typeIntoEditedText(state: RootState, event: KeyboardEvent) {
  const text = findEditedText(state);
  if (!text) return false;
  if (event.key === ' ' && event.target instanceof Element && event.target.closest('#toolbar, .Element button'))
    return true;
  event.preventDefault();
  typingBufferSingleton.addChar(event.key);
  text.focus({ preventScroll: true });
  return true;
}

/**
 * Typing on the one selected note edits it, and on a table the cell that was clicked. The editor takes a moment to come,
 * and gets the keys pressed till then.
 */
export const typeIntoSelectedNote =
  (event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    if (typeIntoEditedText(state, event)) return;
    const id = getEditableId(state);
    const element = getSingleSelected(state);
    const isForCell = isTable(element) && !isCurrentlyEditing(state);
    if (isForCell && !hasCellToTypeInto(state)) return;
    if (id && isDocument(element)) return dispatch(typeIntoDocument(id, event));
    // A label's editor is there at once, and takes this very key.
    if (id && isLine(element) && !isCurrentlyEditing(state)) dispatch(editElement({ id }));
    if (id && !isForCell) dispatch(captionKeyHandler(id, element, event));
    // A blank for a text that can no longer be edited would scroll the board.
    if (!id && event.key === ' ' && event.target === document.body) event.preventDefault();
    if (!id || !(hasMainText(element) || isForCell)) return;

    event.preventDefault();
    const isStarting = getCurrentlyEditingId(state) !== id;
    if (isStarting) {
      typingBufferSingleton.clear();
      if (event.timeStamp - lastSpaceTime < LEADING_SPACE_TIME) typingBufferSingleton.addChar(' ');
    }
    typingBufferSingleton.addChar(event.key);
    if (isStarting) dispatch(editElement({ id }));
  };

/** Hands on what an input method has written, which may be whole words. */
export const typeConvertedText =
  (text: string): AppThunk =>
  (dispatch, getState) => {
    // A label gets its text from the key itself, and there is none.
    if (isLine(getSingleSelected(getState()))) typingBufferSingleton.addChar(text);
    dispatch(typeIntoSelectedNote(new KeyboardEvent('keydown', { key: text })));
  };
