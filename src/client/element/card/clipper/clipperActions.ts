import type { AppThunk } from '#client/store/storeTypes.ts';
import { getIsCopyDrag } from '#client/utils/dnd/modifierKeys/modifierKeySelector.ts';
import { getGestureTransactionId } from '#client/utils/undoRedo/undoRedoSelector.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { createNewElement } from '../../actions/elementCreateActions.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { finishEditingElement } from '../../editing/currentlyEditingActions.ts';

export type Clip = { clippedText: RichText; remaining: RichText };

/** Clips in one undo step, through the store, because the drag may have left the note's board and editor. */
export const commitClip =
  (noteId: string, { clippedText, remaining }: Clip, location: ElementLocation): AppThunk =>
  (dispatch, getState) => {
    const transactionId = getGestureTransactionId(getState());
    dispatch(finishEditingElement(noteId));
    dispatch(
      createNewElement({
        elementType: ElementType.CARD_TYPE,
        content: { textContent: clippedText },
        creationSource: ElementCreationSource.CLIPPER,
        location,
        transactionId,
      }),
    );
    if (getIsCopyDrag(getState())) return;
    dispatch(updateElement({ id: noteId, changes: { textContent: remaining }, transactionId }));
  };
