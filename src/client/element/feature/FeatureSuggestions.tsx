import type { ComponentProps } from 'react';
import { ELEMENT_DEFAULT_WIDTH } from '#common/elements/elementConstants.ts';
import { isInColumnList } from '#common/inList/inListUtils.ts';
import { TransitionGroup } from '../../components/animations/TransitionGroup.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { makeGetCurrentUserSetting } from '../../user/currentUserSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { preventDefault } from '../../utils/dom/domUtil.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { getElementCardWidthGU } from '../utils/elementUtil.ts';
import { ElementFeatureSuggestion } from './ElementFeatureSuggestion.tsx';

type Suggestion = ComponentProps<typeof ElementFeatureSuggestion>;

const getSuggestionSetting = makeGetCurrentUserSetting('enableFeatureSuggestion');

const SuggestionStrip = ({ className, ...suggestion }: Suggestion & { className?: string }) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: an answer leaves the caret in the text that is being typed
  <div className={classNames('FeatureSuggestions', className)} onMouseDown={preventDefault}>
    <ElementFeatureSuggestion {...suggestion} />
  </div>
);

type Props = ElementViewProps & {
  /** Whether the user may be asked now. */
  isDue: boolean;
  suggestions: (Suggestion | false)[];
};

/** Asks the first of the questions that are due under an element, unless the user wants none or there is no room. */
export function FeatureSuggestions({ suggestions, ...props }: Props) {
  const isWanted = useAppSelector(getSuggestionSetting);
  // A column has no room for a question: it would grow over its neighbour, for this user alone.
  const hasRoom = !isInColumnList(props.inList) && getElementCardWidthGU(props) >= ELEMENT_DEFAULT_WIDTH;
  const suggestion = props.isDue && isWanted && hasRoom && suggestions.find(Boolean);

  return (
    <TransitionGroup name="slide" timeout={300} appear>
      {suggestion && <SuggestionStrip key={suggestion.question} {...suggestion} />}
    </TransitionGroup>
  );
}
