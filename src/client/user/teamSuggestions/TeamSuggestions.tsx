import { getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import {
  filterUserSuggestions,
  getPossibleSuggestions,
} from '../../components/form/fields/userSelectionInput/filterUserSuggestions.ts';
import { getCandidateSources } from '../../components/form/fields/userSelectionInput/userSelectionInputSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserEmail } from '../currentUserSelector.ts';
import { AdditionalTeamSuggestionsUtil } from './AdditionalTeamSuggestionsUtil.tsx';
import { type AddUser, TeamSuggestionButton } from './TeamSuggestionButton.tsx';
import './TeamSuggestions.scss';

type TeamSuggestionsProps = {
  filterString: string;
  customFilter: (user: object) => boolean;
  suggestionsLimit: number;
  addUser: AddUser;
};

/** The people whom the user works with most, or those who match what is typed. */
export function TeamSuggestions({ filterString, customFilter, suggestionsLimit, addUser }: TeamSuggestionsProps) {
  const ownEmail = useAppSelector(getCurrentUserEmail);
  const possibleSuggestions = getPossibleSuggestions(useAppSelector(getCandidateSources)).filter(
    (user) => getUserEmail(user) && getUserEmail(user) !== ownEmail && customFilter(user),
  );
  const users = filterUserSuggestions({ searchTerm: filterString, possibleSuggestions });
  if (users.length === 0) return null;

  return (
    <ul className="TeamSuggestions">
      <li>Suggestions:</li>
      {users.slice(0, suggestionsLimit).map((user) => (
        <li key={getUserEmail(user)}>
          <TeamSuggestionButton contact={user} addUser={addUser} />
        </li>
      ))}
      <AdditionalTeamSuggestionsUtil users={users.slice(suggestionsLimit)} addUser={addUser} />
    </ul>
  );
}
