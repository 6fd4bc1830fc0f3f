import { type FocusEvent, type KeyboardEvent, type Ref, type SyntheticEvent, useRef, useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { useListFocusManager } from '#client/components/lists/useListFocusManager.ts';
import { platformSingleton } from '#client/platform/platformSingleton.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { describeFailure, getErrorMessage } from '#client/utils/errorUtil.ts';
import { isForInputMethod } from '#client/utils/keyboard/keyBindings.ts';
import type { FieldError } from '#common/validation/validationTypes.ts';
import { FormRow } from '../../FormRow.tsx';
import { FormInput } from '../FormInput.tsx';
import {
  type Candidate,
  type CandidateSources,
  filterUserSuggestions,
  getPossibleSuggestions,
} from './filterUserSuggestions.ts';
import {
  getSuggestionId,
  SUGGESTIONS_LIST_ID,
  SUGGESTIONS_TARGET_ID,
  UserSelectionInputSuggestions,
} from './UserSelectionInputSuggestions.tsx';
import './UserSelectionInput.scss';

const LABEL = 'Name or email address';
const NO_ROW = -1;

type UserSelectionInputProps = CandidateSources & {
  submitLabel: string;
  /** The suggestions wait for the first letter then, so as not to cover what the view opens with. */
  autoFocus?: boolean;
  inputRef?: Ref<HTMLInputElement>;
  onFocus?: () => void;
  /** The field shows a rejection by this or by `onSubmitText`, and keeps its text. */
  onAddUser: (pick: { user: Candidate }) => Promise<unknown>;
  onSubmitText: (entry: { inputText: string }) => Promise<unknown>;
};

export function UserSelectionInput({
  submitLabel,
  autoFocus = false,
  inputRef,
  onFocus,
  onAddUser,
  onSubmitText,
  ...sources
}: UserSelectionInputProps) {
  const [text, setText] = useState('');
  const [isListWanted, setListWanted] = useState(false);
  const [fieldWidth, setFieldWidth] = useState<number>();
  const isFirstFocus = useRef(autoFocus);
  /** Whether a finger has pressed the button. Return and the mouse of a laptop with a touch screen reach it, too. */
  const isByFinger = useRef(false);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<FieldError>();

  const suggestedUsers = filterUserSuggestions({
    searchTerm: text,
    possibleSuggestions: getPossibleSuggestions(sources),
  });
  const list = useListFocusManager({ listSize: suggestedUsers.length, initialFocusIndex: NO_ROW, loop: true });
  const isOpen = isListWanted && suggestedUsers.length > 0;
  const highlightedUser = isOpen ? suggestedUsers[list.focusedIndex] : undefined;

  function resetList(isWanted: boolean) {
    setListWanted(isWanted);
    list.setFocusIndex(NO_ROW);
  }

  async function send(request: () => Promise<unknown>) {
    if (isBusy) return;
    resetList(false);
    setError(undefined);
    setBusy(true);
    try {
      await request();
      setText((current) => (current === text ? '' : current));
    } catch (failure) {
      setError({
        name: SUGGESTIONS_TARGET_ID,
        type: 'submit',
        message: describeFailure(failure, getErrorMessage(failure) || 'Something went wrong, please try again'),
      });
    } finally {
      setBusy(false);
    }
  }

  function handleSubmit(event: SyntheticEvent<HTMLFormElement>) {
    event.preventDefault();
    // A name may fit somebody else, so whom it fits first is only marked: the next Return sends the invite.
    if (isOpen && !highlightedUser && text.trim() && !text.includes('@')) return list.moveListFocusDown();
    // A press takes the keyboard off a touch screen, where it covers who has been invited. Return goes on to the next name.
    if (isByFinger.current && platformSingleton.features.isTouch) event.currentTarget.querySelector('input')?.blur();
    if (highlightedUser) void send(() => onAddUser({ user: highlightedUser }));
    else if (text.trim()) void send(() => onSubmitText({ inputText: text }));
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (isForInputMethod(event.nativeEvent)) return;
    if (event.key === 'Escape' && isOpen) {
      event.stopPropagation();
      resetList(false);
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault();
      setListWanted(true);
      (event.key === 'ArrowDown' ? list.moveListFocusDown : list.moveListFocusUp)();
    }
  }

  function handleFocus(event: FocusEvent<HTMLElement>) {
    setFieldWidth(event.currentTarget.offsetWidth);
    resetList(!error && !isFirstFocus.current);
    isFirstFocus.current = false;
    onFocus?.();
  }

  return (
    <form className="UserSelectionInput" noValidate onSubmit={handleSubmit}>
      <FormRow name={SUGGESTIONS_TARGET_ID} error={error}>
        <FormInput
          ref={inputRef}
          autoFocus={autoFocus}
          name={SUGGESTIONS_TARGET_ID}
          value={text}
          error={error}
          placeholder={LABEL}
          autoComplete="off"
          spellCheck={false}
          role="combobox"
          aria-label={LABEL}
          aria-autocomplete="list"
          aria-expanded={isOpen}
          aria-controls={SUGGESTIONS_LIST_ID}
          aria-activedescendant={highlightedUser && getSuggestionId(list.focusedIndex)}
          onChange={(event) => {
            setText(event.target.value);
            setError(undefined);
            resetList(true);
          }}
          onKeyDown={handleKeyDown}
          onClick={() => setListWanted(true)}
          onFocus={handleFocus}
          onBlur={() => resetList(false)}
        />
      </FormRow>
      {/* A press leaves the focus in the text field, and so the list open. */}
      <StyledButton
        type="submit"
        className="primary"
        busy={isBusy}
        onMouseDown={preventDefault}
        onClick={({ detail, nativeEvent }) => {
          const isByMouse = 'pointerType' in nativeEvent && nativeEvent.pointerType === 'mouse';
          isByFinger.current = detail > 0 && !isByMouse;
        }}
      >
        {submitLabel}
      </StyledButton>
      {isOpen && (
        <UserSelectionInputSuggestions
          suggestedUsers={suggestedUsers}
          focusedIndex={list.focusedIndex}
          width={fieldWidth}
          handleAddUserFromSuggestion={(pick) => send(() => onAddUser(pick))}
        />
      )}
    </form>
  );
}
