import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { UserDetailsListEntry } from '#client/components/userAvatar/UserDetailsListEntry.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { getUserEmail, getUserId } from '#common/users/utils/userPropertyUtils.ts';
import type { Candidate } from './filterUserSuggestions.ts';

export const SUGGESTIONS_TARGET_ID = 'email-input-suggestions-target';
export const SUGGESTIONS_LIST_ID = 'user-suggestions';
export const getSuggestionId = (index: number) => `${SUGGESTIONS_LIST_ID}-${index}`;

type SuggestionsProps = {
  suggestedUsers: Candidate[];
  focusedIndex: number;
  /** In pixels. */
  width?: number;
  handleAddUserFromSuggestion: (pick: { user: Candidate }) => void;
};

/** A press on the list leaves the focus in the text field. */
export const UserSelectionInputSuggestions = ({
  suggestedUsers,
  focusedIndex,
  width,
  handleAddUserFromSuggestion,
}: SuggestionsProps) => (
  <FloatingPanel
    className="UserSelectionInputSuggestions light"
    selector={`#${SUGGESTIONS_TARGET_ID}`}
    showArrow={false}
    distance={6}
    style={{ width }}
    pollPosition
    onMouseDown={preventDefault}
  >
    <div id={SUGGESTIONS_LIST_ID} className="suggestions-container" role="listbox" aria-label="Suggestions">
      {suggestedUsers.map((user, index) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the text field takes the keys
        <div
          key={getUserId(user) ?? getUserEmail(user)}
          id={getSuggestionId(index)}
          className={classNames('UserSelectionInputSuggestion', { active: index === focusedIndex })}
          role="option"
          tabIndex={-1}
          aria-selected={index === focusedIndex}
          onClick={() => handleAddUserFromSuggestion({ user })}
        >
          <UserDetailsListEntry user={user} />
        </div>
      ))}
    </div>
  </FloatingPanel>
);
