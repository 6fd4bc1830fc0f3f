import { useLayoutEffect, useState } from 'react';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { hasOtherInstances } from '../clone/cloneSelector.ts';
import { convertDuplicateToClone, dismissCloneSuggestion, getSuggestedOriginalId } from '../clone/cloneSuggestion.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { getFeatureData, shouldShowFeatureSuggestion } from '../feature/elementFeatureUtils.ts';
import { FeatureSuggestions } from '../feature/FeatureSuggestions.tsx';
import { useContentHeight } from './useContentHeight.ts';

type Props = ElementViewProps & { isDue: boolean };

/** The height of a note's text, in grid units, from which a document is suggested. */
const DOCUMENT_SUGGESTION_HEIGHT = 55;

/** Whether the note is long. The text is watched only while the user may be asked. */
function useIsLongNote({ elementId, gridSize, isDue }: Props) {
  const [textNode, setTextNode] = useState<Element | null>(null);
  useLayoutEffect(() => {
    const note = isDue && document.getElementById(getDomElementId(elementId));
    setTextNode(note ? note.querySelector('.CardTiptapEditor') : null);
  }, [elementId, isDue]);
  return useContentHeight(textNode) > DOCUMENT_SUGGESTION_HEIGHT * gridSize;
}

/** Offers to make a long note a document, and to keep a fresh copy in sync with the note that it was copied from. */
export function CardFeatureSuggestions(props: Props) {
  const { elementId, element } = props;
  const dispatch = useAppDispatch();
  const isLongNote = useIsLongNote(props);
  const isCloneSuggested = useAppSelector((state) => !!getSuggestedOriginalId(state, elementId));

  const cloneSuggestion = isCloneSuggested && {
    question: 'Keep this copy in sync?',
    onConfirm: () => dispatch(convertDuplicateToClone(elementId)),
    onDismiss: () => dispatch(dismissCloneSuggestion(elementId)),
  };

  const { DOCUMENT } = ELEMENT_FEATURES;
  const documentSuggestion = !hasOtherInstances(element) &&
    shouldShowFeatureSuggestion(DOCUMENT, element) &&
    isLongNote && {
      question: 'Convert to document?',
      onConfirm: async () => {
        const { convertElementsToDocument } = await loadOnceServed(() => import('../document/documentActions.ts'));
        dispatch(convertElementsToDocument([elementId], { isSuggested: true }));
      },
      onDismiss: () =>
        dispatch(
          updateElement({
            id: elementId,
            changes: { [DOCUMENT]: { ...getFeatureData(DOCUMENT, element), suggestionAck: true } },
            silent: true,
          }),
        ),
    };
  return <FeatureSuggestions {...props} suggestions={[documentSuggestion, cloneSuggestion]} />;
}
