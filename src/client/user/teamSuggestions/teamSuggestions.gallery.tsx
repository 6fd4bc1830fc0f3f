import { useState } from 'react';
import { Specimen } from '../../gallery/Specimen.tsx';
import { SAMPLE_USERS } from '../../gallery/samples.ts';
import { AdditionalTeamSuggestionsUtil } from './AdditionalTeamSuggestionsUtil.tsx';

export function TeamSuggestions() {
  const [added, setAdded] = useState<string>();
  return (
    <Specimen label="People who did not fit into the list">
      <ul>
        <AdditionalTeamSuggestionsUtil users={SAMPLE_USERS} addUser={({ userEmail }) => setAdded(userEmail)} />
      </ul>
      <output>{added}</output>
    </Specimen>
  );
}
