import { partition } from 'es-toolkit';
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react';
import {
  getUserMentionSuggestions,
  type MentionRecord,
} from '#client/components/editor/plugins/mentions/mentionsSelector.ts';
import { matchesMentionQuery, putCalledFirst } from '#client/components/editor/plugins/mentions/mentionUtils.ts';
import { SearchClearButton } from '#client/components/form/SearchClearButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { useListFocusManager } from '#client/components/lists/useListFocusManager.ts';
import { useListKeyboardManager } from '#client/components/lists/useListKeyboardMananger.ts';
import { UserDetailsListEntry } from '#client/components/userAvatar/UserDetailsListEntry.tsx';
import { enterTaskLines } from '#client/element/taskList/taskListActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { assignTask, closePillPopup, takeTypedQuestion } from '../taskPillActions.ts';

const getOptionId = ({ id }: MentionRecord, index: number) => `suggestion-option-${id}-${index}`;

/** A keyboard that composes its characters puts the "@" that has opened the list into the field as well. */
const withoutSign = (term: string) => term.replace(/^[@＠]/, '');

type Props = { elementId: string; assigneeId?: string };

export function TaskAssignmentPopupContent({ elementId, assigneeId }: Props) {
  const dispatch = useAppDispatch();
  const listId = useId();
  const inputRef = useRef<HTMLInputElement>(null);
  const [searchTerm, setSearchTerm] = useState('');
  const [isTypedQuestion] = useState(() => takeTypedQuestion(elementId));
  const textIfNobodyIsChosen = useRef(isTypedQuestion ? '@' : undefined);
  const query = withoutSign(searchTerm);
  const matches = useAppSelector(getUserMentionSuggestions)
    .filter(({ user }) => query.split(' ').every((word) => matchesMentionQuery(user, word)))
    .sort((a, b) => a.name.localeCompare(b.name));
  const sorted = putCalledFirst(matches, query);
  const [disabled, enabled] = partition(sorted, (person) => person.disabled);
  const focus = useListFocusManager({ listSize: enabled.length, initialFocusIndex: 0 });
  const focused = enabled.at(focus.focusedIndex);
  const focusedOptionId = focused && getOptionId(focused, focus.focusedIndex);

  useLayoutEffect(() => {
    document.getElementById(focusedOptionId ?? '')?.scrollIntoView({ block: 'nearest' });
  }, [focusedOptionId]);

  const close = () => dispatch(closePillPopup('assignment', elementId));

  function pick(person?: MentionRecord) {
    if (!person) return isTypedQuestion && close();
    textIfNobodyIsChosen.current = undefined;
    dispatch(assignTask(elementId, { assigneeId: person.id, assigneeName: person.name }));
    close();
  }

  function search(term: string) {
    setSearchTerm(term);
    if (!isTypedQuestion) return;
    textIfNobodyIsChosen.current = `@${withoutSign(term)}`;
    // No name begins with a space: the sign stands for "at".
    if (withoutSign(term).startsWith(' ')) close();
  }

  /** An "@" by mistake goes as in any text. */
  function takeBackSign(event: KeyboardEvent) {
    if (!isTypedQuestion || query || event.key !== 'Backspace') return;
    event.preventDefault();
    textIfNobodyIsChosen.current = undefined;
    close();
  }

  useLayoutEffect(
    () => () => {
      if (textIfNobodyIsChosen.current) dispatch(enterTaskLines(elementId, textIfNobodyIsChosen.current));
    },
    [dispatch, elementId],
  );

  useListKeyboardManager(focus.moveListFocusUp, focus.moveListFocusDown, () => pick(focused), inputRef);
  useLayoutEffect(() => inputRef.current?.focus({ preventScroll: true }), []);

  const renderEntry = (person: MentionRecord, index: number) => (
    // biome-ignore lint/a11y: the focus and the keys stay with the search field
    <div
      key={person.id}
      id={getOptionId(person, index)}
      role="option"
      aria-selected={person === focused}
      aria-disabled={person.disabled}
      className={classNames('AssignmentSuggestionEntry', { focused: person === focused })}
      {...(!person.disabled && { onClick: () => pick(person), onMouseMove: () => focus.setFocusIndex(index) })}
    >
      <UserDetailsListEntry user={person.user} searchTerm={query} />
      {person.id === assigneeId && <Icon name="notification-viewed" />}
    </div>
  );

  return (
    <div className="TaskAssignmentPopupContent" role="dialog" aria-label="Assign" tabIndex={-1}>
      <div className="AssignmentSearchForm">
        <input
          ref={inputRef}
          className="input-field"
          placeholder="Search"
          role="combobox"
          aria-label="Search people"
          aria-expanded
          aria-controls={listId}
          aria-activedescendant={focusedOptionId}
          value={searchTerm}
          onChange={({ target }) => search(target.value)}
          onKeyDown={takeBackSign}
        />
        <SearchClearButton show canClear={!!searchTerm} onMouseDown={preventDefault} onClick={() => search('')} />
      </div>
      <div id={listId} className="AssignmentSuggestionResults" role="listbox" onMouseDown={preventDefault}>
        {enabled.map(renderEntry)}
        {disabled.length > 0 && (
          <div className="AssignmentSuggestionsDisabled">
            <div className="section-title">Not sharing this board</div>
            {disabled.map(renderEntry)}
          </div>
        )}
        {enabled.length + disabled.length === 0 && <div className="no-results">Nobody found</div>}
      </div>
    </div>
  );
}
