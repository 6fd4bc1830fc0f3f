import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getWidth } from '#common/elements/utils/elementPropertyUtils.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { hasOtherInstances } from '../clone/cloneSelector.ts';
import { convertDuplicateToClone, dismissCloneSuggestion, getSuggestedOriginalId } from '../clone/cloneSuggestion.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { ELEMENT_FEATURES } from '../feature/elementFeatureConstants.ts';
import { getFeatureData, shouldShowFeatureSuggestion } from '../feature/elementFeatureUtils.ts';
import { FeatureSuggestions } from '../feature/FeatureSuggestions.tsx';
import { estimateCardHeight } from './cardSizeUtil.ts';

/** In grid units. */
const DOCUMENT_SUGGESTION_HEIGHT = 55;

const isLongNote = (element: MaybeElement) =>
  estimateCardHeight(element, getWidth(element) || ELEMENT_DEFAULT_WIDTH) > DOCUMENT_SUGGESTION_HEIGHT;

/** Offers to make a long note a document, and to keep a fresh copy in sync with the note that it was copied from. */
export function CardFeatureSuggestions(props: ElementViewProps) {
  const { elementId, element } = props;
  const dispatch = useAppDispatch();
  const isCloneSuggested = useAppSelector((state) => !!getSuggestedOriginalId(state, elementId));

  const cloneSuggestion = isCloneSuggested && {
    question: 'Keep this copy in sync?',
    onConfirm: () => dispatch(convertDuplicateToClone(elementId)),
    onDismiss: () => dispatch(dismissCloneSuggestion(elementId)),
  };

  const { DOCUMENT } = ELEMENT_FEATURES;
  const documentSuggestion = !hasOtherInstances(element) &&
    shouldShowFeatureSuggestion(DOCUMENT, element) &&
    isLongNote(element) && {
      question: 'Convert to document?',
      onConfirm: async () =>
        dispatch(
          (await loadOnceServed(() => import('../document/documentActions.ts'))).convertElementsToDocument([elementId]),
        ),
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
