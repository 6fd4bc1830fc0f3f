import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getSelectedTools } from '#common/elements/elementRegistry.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { getContentField, getElementType, getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { isColorSwatch } from '#common/elements/utils/elementTypeUtils.ts';
import { analyticsEvent } from '../../analytics/analyticsGateway.ts';
import { editElement } from '../../element/actions/elementEditActions.ts';
import { getCurrentlyEditingEditorKey, isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { CAPTION_EDITOR_KEY } from '../../element/editing/elementEditorUtils.ts';
import { isElementBelowEditableWidth } from '../../element/utils/elementUtil.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { isApple } from '../../utils/keyboard/keyboardUtility.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { setShowCaption } from './captionActions.ts';

/** A type has captions when it offers the tool for them. */
export const canShowCaption = (element: ImQVElement | undefined) =>
  getSelectedTools(getElementType(element)).some(({ id }) => id === 'CAPTION') &&
  !isIconViewLike(element) &&
  !isElementBelowEditableWidth({ element });

/** Opens the selected element's caption with the typed character, and collects what follows while its editor loads. */
export const captionKeyHandler =
  (id: string, element: ImQVElement | undefined, event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    const isStarting = !isCurrentlyEditing(getState());
    const isOwnKey = isStarting || getCurrentlyEditingEditorKey(getState()) === CAPTION_EDITOR_KEY;
    if (!isOwnKey || !canShowCaption(element)) return;

    event.preventDefault();
    if (isStarting) typingBufferSingleton.clear();
    // The name that a swatch has from its colour gives way to another, as the title of a new board does.
    const isNamedByColor = isColorSwatch(element) && !getContentField(element, 'captionModified');
    if (isStarting && isNamedByColor)
      typingBufferSingleton.addKey({ key: 'a', ctrlKey: !isApple(), metaKey: isApple() });
    typingBufferSingleton.addChar(event.key);
    if (!getShowCaption(element)) {
      dispatch(setShowCaption({ elementId: id }));
      analyticsEvent(`added-${getElementType(element)}-caption`, { shortcut: true });
    }
    if (isStarting) dispatch(editElement({ id, editorKey: CAPTION_EDITOR_KEY }));
  };
