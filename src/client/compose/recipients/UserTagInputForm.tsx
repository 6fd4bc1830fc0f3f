import { type KeyboardEvent, useRef, useState } from 'react';
import { MAX_INVITES_PER_REQUEST } from '#common/api/mailApi.ts';
import { getUserEmail, getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { splitEmailAddresses } from '#common/utils/stringUtil.ts';
import { multiEmailValidator } from '#common/validation/validators/textValidators.ts';
import type { AddUser } from '../../user/teamSuggestions/TeamSuggestionButton.tsx';
import { TeamSuggestions } from '../../user/teamSuggestions/TeamSuggestions.tsx';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import type { RecipientChanges } from '../composeModalActions.ts';
import { CollapsedRecipientsPillButton, UserTagInputTagButton } from './RecipientPillButton.tsx';
import './UserTagInputForm.scss';

const COMMIT_KEYS = ['Enter', ' ', ','];
const MAX_UNCOLLAPSED = 6;
const SHOWN_WHEN_COLLAPSED = 5;
const SUGGESTIONS_LIMIT = 3;

type UserTagInputFormProps = {
  recipients: readonly string[];
  emailInputValue: string;
  setEmailInputValue: (text: string) => void;
  onChange: (changes: RecipientChanges) => void;
  showSuggestions: boolean;
  /** Left out of the suggestions. */
  currentBoardUserIds: readonly string[];
};

export function UserTagInputForm(props: UserTagInputFormProps) {
  const { recipients, emailInputValue, setEmailInputValue, onChange, showSuggestions, currentBoardUserIds } = props;
  const inputRef = useRef<HTMLInputElement>(null);
  const [allowCollapsed, setAllowCollapsed] = useState(true);
  const isFull = recipients.length >= MAX_INVITES_PER_REQUEST;
  const isCollapsed = allowCollapsed && recipients.length > MAX_UNCOLLAPSED;
  const shown = isCollapsed ? recipients.slice(-SHOWN_WHEN_COLLAPSED) : recipients;

  function add(addedRecipients: string[]) {
    const newRecipients = [...new Set(addedRecipients)].filter((email) => !recipients.includes(email));
    onChange({ addedRecipients: newRecipients.slice(0, MAX_INVITES_PER_REQUEST - recipients.length) });
    setEmailInputValue('');
  }

  /** Answers whether the text was made of addresses. Any other text stays in the field. */
  function commit(text = emailInputValue) {
    const emails = splitEmailAddresses(text);
    if (emails.length === 0 || multiEmailValidator(text)) return false;
    add(emails);
    return true;
  }

  /** Many on-screen keyboards do not name their keys: there only the text tells of the Space or comma. */
  function handleChange(text: string) {
    if (!/[ ,]$/.test(text) || !commit(text)) setEmailInputValue(text.trimStart()); // a Space may follow the comma
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (isForInputMethod(event.nativeEvent)) return;
    if (COMMIT_KEYS.includes(event.key)) {
      event.preventDefault();
      commit();
    } else if (event.key === 'Backspace' && !emailInputValue) onChange({ removedRecipients: recipients.slice(-1) });
  }

  const addSuggested: AddUser = ({ userEmail }) => {
    if (userEmail) add([userEmail]);
    inputRef.current?.focus();
  };

  const isWorthSuggesting = (user: object) =>
    !currentBoardUserIds.includes(getUserId(user) ?? '') && !recipients.includes(getUserEmail(user) ?? '');

  return (
    <div className="UserTagInput">
      {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: only leads to the field */}
      <div className="input-area" onClick={() => inputRef.current?.focus()}>
        <CollapsedRecipientsPillButton
          count={recipients.length - shown.length}
          onClick={() => setAllowCollapsed(false)}
        />
        {shown.map((email) => (
          <UserTagInputTagButton key={email} email={email} onRemove={() => onChange({ removedRecipients: [email] })} />
        ))}
        <input
          ref={inputRef}
          // biome-ignore lint/a11y/noAutofocus: the first field of a dialog
          autoFocus
          autoComplete="off"
          spellCheck={false}
          aria-label="Recipients"
          placeholder={
            isFull ? `(Max of ${MAX_INVITES_PER_REQUEST} recipients reached)` : 'Enter a name or email address'
          }
          disabled={isFull}
          value={emailInputValue}
          onChange={(event) => handleChange(event.target.value)}
          onKeyDown={handleKeyDown}
          onBlur={() => commit()}
        />
      </div>
      {showSuggestions && !isFull && (
        <TeamSuggestions
          filterString={emailInputValue}
          customFilter={isWorthSuggesting}
          suggestionsLimit={SUGGESTIONS_LIMIT}
          addUser={addSuggested}
        />
      )}
    </div>
  );
}
