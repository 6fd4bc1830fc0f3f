import { DOCUMENT_MODAL_EDITOR_KEY } from '#common/documents/documentConstants.ts';
import { navigateToElement } from '../../routing/navigationActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';

/** Opens the selected document, with the typed character at the end of its text. */
export const typeIntoDocument =
  (id: string, event: KeyboardEvent): AppThunk =>
  (dispatch, getState) => {
    if (isCurrentlyEditing(getState())) return;
    event.preventDefault();
    typingBufferSingleton.clear();
    typingBufferSingleton.addChar(event.key);
    dispatch(navigateToElement({ elementId: id }));
    dispatch(editElement({ id, editorKey: DOCUMENT_MODAL_EDITOR_KEY }));
  };
