import { clamp, partition } from 'es-toolkit';
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useBackLayer } from '#client/routing/useBackLayer.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { isForInputMethod } from '#client/utils/keyboard/keyBindings.ts';
import { getUserMentionSuggestions, type MentionRecord } from '../../editor/plugins/mentions/mentionsSelector.ts';
import { matchesMentionQuery, putCalledFirst } from '../../editor/plugins/mentions/mentionUtils.ts';
import { FloatingPanel } from '../../tooltips/FloatingPanel.tsx';
import { TooltipAlignment } from '../../tooltips/tooltipConstants.ts';
import { UserDetailsListEntry } from '../../userAvatar/UserDetailsListEntry.tsx';
import './MentionSuggestionList.scss';

/** The list ends here: whoever looks for somebody further down types on. */
const MAX_ENABLED = 50;
const MAX_DISABLED = 10;
const STEPS: Record<string, number> = { ArrowDown: 1, ArrowUp: -1 };

/** The user comes last: people seldom call themselves. */
function useSuggestions(query: string) {
  const currentUserId = useAppSelector(getCurrentUserId);
  const matches = useAppSelector(getUserMentionSuggestions)
    .filter(({ user }) => matchesMentionQuery(user, query))
    .sort((a, b) => a.name.localeCompare(b.name));
  const inOrder = partition(putCalledFirst(matches, query), ({ id }) => id !== currentUserId).flat();
  const [disabled, enabled] = partition(inOrder, (mention) => mention.disabled);
  return { enabled: enabled.slice(0, MAX_ENABLED), disabled: disabled.slice(0, MAX_DISABLED) };
}

type MentionSuggestionListProps = {
  query: string;
  /** Keeps the focus. The list takes its keys from it. */
  textNode: HTMLElement;
  getAnchor: () => { left: number; top: number; bottom: number };
  onPick: (mention: MentionRecord) => void;
  onDismiss: () => void;
};

export function MentionSuggestionList({ query, textNode, getAnchor, onPick, onDismiss }: MentionSuggestionListProps) {
  const { enabled, disabled } = useSuggestions(query);
  const [chosenId, setChosenId] = useState<string>();
  const entriesRef = useRef<HTMLDivElement>(null);
  const focused = enabled.find(({ id }) => id === chosenId) ?? enabled.at(0);
  const isShown = enabled.length + disabled.length > 0;
  useBackLayer(isShown, onDismiss);

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const { key } = event;
    if (isForInputMethod(event)) return;
    if (key === 'Escape') onDismiss();
    else if (!focused) return;
    else if (key in STEPS) setChosenId(enabled[clamp(enabled.indexOf(focused) + STEPS[key], 0, enabled.length - 1)].id);
    else if (key === 'Enter' || key === 'Tab') onPick(focused);
    else return;
    event.preventDefault();
    event.stopPropagation();
  });

  useLayoutEffect(() => {
    entriesRef.current?.querySelector('.focused:not(:hover)')?.scrollIntoView({ block: 'nearest' });
  }, [query, focused?.id]);

  useLayoutEffect(() => {
    if (!isShown) return;
    const listening = new AbortController();
    textNode.addEventListener('keydown', (event) => handleKey(event), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [textNode, isShown]);

  if (!isShown) return null;

  const renderEntry = (mention: MentionRecord) => (
    // biome-ignore lint/a11y: the focus and the keys stay with the text
    <div
      key={mention.id}
      role="option"
      aria-selected={mention === focused}
      aria-disabled={mention.disabled}
      className={classNames('MentionSuggestionEntry mention-suggestion-entry', { focused: mention === focused })}
      {...(!mention.disabled && { onClick: () => onPick(mention), onMouseMove: () => setChosenId(mention.id) })}
    >
      <UserDetailsListEntry user={mention.user} searchTerm={query} />
    </div>
  );

  return (
    <FloatingPanel
      className="MentionSuggestionList MentionSuggestions light"
      role="listbox"
      targetRect={() => {
        const { left, top, bottom } = getAnchor();
        return { left, top, width: 0, height: bottom - top };
      }}
      alignment={TooltipAlignment.START}
      distance={6}
      showArrow={false}
      onMouseDown={preventDefault}
    >
      <div className="entries" ref={entriesRef}>
        {enabled.map(renderEntry)}
        {disabled.length > 0 && (
          <div className="MentionSuggestionsDisabled">
            <div className="heading section-title">Not sharing this board</div>
            {disabled.map(renderEntry)}
          </div>
        )}
      </div>
    </FloatingPanel>
  );
}
