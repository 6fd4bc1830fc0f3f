import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import { isInColumnList } from '#common/inList/inListUtils.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { makeGetCurrentUserSetting } from '../../user/currentUserSelector.ts';
import { convertDuplicateToClone, dismissCloneSuggestion, getSuggestedOriginalId } from '../clone/cloneSuggestion.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { ElementFeatureSuggestion } from '../feature/ElementFeatureSuggestion.tsx';
import { getElementCardWidthGU } from '../utils/elementUtil.ts';

const getSuggestionSetting = makeGetCurrentUserSetting('enableFeatureSuggestion');

/** Offers to keep a fresh copy of a note in sync with the note that it was copied from. */
export function CardFeatureSuggestions(props: ElementViewProps) {
  const { elementId } = props;
  const dispatch = useAppDispatch();
  const isSuggested = useAppSelector(
    (state) => getSuggestionSetting(state) !== false && !!getSuggestedOriginalId(state, elementId),
  );
  // A column would grow over its neighbour, for this user alone.
  const hasRoom = !isInColumnList(props.inList) && getElementCardWidthGU(props) >= ELEMENT_DEFAULT_WIDTH;
  if (!isSuggested || !hasRoom) return null;

  return (
    <div className="FeatureSuggestions">
      <ElementFeatureSuggestion
        question="Keep this copy in sync?"
        onConfirm={() => dispatch(convertDuplicateToClone(elementId))}
        onDismiss={() => dispatch(dismissCloneSuggestion(elementId))}
      />
    </div>
  );
}
