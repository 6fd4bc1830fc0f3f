import type { ComponentProps } from 'react';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import { isInColumnList } from '#common/inList/inListUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { makeGetCurrentUserSetting } from '../../user/currentUserSelector.ts';
import { preventDefault } from '../../utils/dom/domUtil.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { getElementCardWidthGU } from '../utils/elementUtil.ts';
import { ElementFeatureSuggestion } from './ElementFeatureSuggestion.tsx';

type Suggestion = ComponentProps<typeof ElementFeatureSuggestion>;

const getSuggestionSetting = makeGetCurrentUserSetting('enableFeatureSuggestion');

/** Asks the first of the questions that are due under an element, unless the user wants none or there is no room. */
export function FeatureSuggestions({
  suggestions,
  ...props
}: ElementViewProps & { suggestions: (Suggestion | false)[] }) {
  const isWanted = useAppSelector(getSuggestionSetting);
  // A column would grow over its neighbour, for this user alone.
  const hasRoom = !isInColumnList(props.inList) && getElementCardWidthGU(props) >= ELEMENT_DEFAULT_WIDTH;
  const suggestion = suggestions.find(Boolean);
  if (!suggestion || !isWanted || !hasRoom) return null;

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: an answer leaves the caret in the text that is being typed
    <div className="FeatureSuggestions" onMouseDown={preventDefault}>
      <ElementFeatureSuggestion key={suggestion.question} {...suggestion} />
    </div>
  );
}
