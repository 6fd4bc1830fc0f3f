import { useEffect } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { isDraggingSelector } from '#client/utils/dnd/draggingSelector.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCurrentlyEditingId } from '../../editing/currentlyEditingSelector.ts';
import { getElement, getElements } from '../../selectors/elementSelector.ts';
import { attemptUniversalCardConversion } from './universalCardActions.ts';
import { LINK_AND_SWATCH_CONVERSIONS } from './universalCardText.ts';

/** Only a text that was typed just now is converted: a note that an undo has brought back may stay one. */
export function useConversionOnLeaving(noteId: string | undefined, isEditing: boolean) {
  const { dispatch, getState } = useAppStore();

  useEffect(() => {
    if (!noteId || !isEditing) return;
    const getStoredText = () => getTextContent(getElement(getElements(getState()), noteId));
    const textAtStart = getStoredText();

    function convert(id: string) {
      const hasLeft = getCurrentlyEditingId(getState()) !== id && !isDraggingSelector(getState());
      if (hasLeft && getStoredText() !== textAtStart)
        dispatch(attemptUniversalCardConversion(id, LINK_AND_SWATCH_CONVERSIONS));
    }
    // The conversion waits until the editor has handed over its text.
    return () => void setTimeout(convert, 0, noteId);
  }, [noteId, isEditing, dispatch, getState]);
}
