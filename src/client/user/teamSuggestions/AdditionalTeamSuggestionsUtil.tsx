import { getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { PopupPanel } from '../../components/popupPanel/PopupPanel.tsx';
import { PopupTrigger } from '../../components/popupPanel/PopupTrigger.tsx';
import { ARROW_DIR, PopupId } from '../../components/popupPanel/popupConstants.ts';
import { type AddUser, TeamSuggestionButton } from './TeamSuggestionButton.tsx';
import './AdditionalTeamSuggestionsUtil.scss';

/** The last item of a list of suggested people: it opens those that did not fit. */
export function AdditionalTeamSuggestionsUtil({ users, addUser }: { users: readonly object[]; addUser: AddUser }) {
  if (users.length === 0) return null;

  return (
    <li className="AdditionalTeamSuggestionsUtil">
      <PopupTrigger className="LinkButton" popupId={PopupId.ADD_USERS_ADDITIONAL}>
        {() => `${users.length} more...`}
      </PopupTrigger>
      <PopupPanel className="AddUserPopup" popupId={PopupId.ADD_USERS_ADDITIONAL} arrowDir={ARROW_DIR.none} padded>
        <ul>
          {users.map((user, position) => (
            <li key={getUserId(user) ?? position}>
              <TeamSuggestionButton contact={user} addUser={addUser} />
            </li>
          ))}
        </ul>
      </PopupPanel>
    </li>
  );
}
