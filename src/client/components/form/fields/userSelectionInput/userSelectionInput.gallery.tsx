import { useState } from 'react';
import { Specimen } from '#client/gallery/Specimen.tsx';
import { SAMPLE_USERS } from '#client/gallery/samples.ts';
import { getDisplayName } from '#client/user/userUtil.ts';
import { UserSelectionInput } from './UserSelectionInput.tsx';

export function UserSelection() {
  const [invited, setInvited] = useState('');

  async function inviteAddress({ inputText }: { inputText: string }) {
    if (!inputText.includes('@')) throw new Error('Enter an email address');
    setInvited(inputText);
  }

  return (
    <Specimen label="Pick somebody or type an address" stacked>
      <UserSelectionInput
        users={SAMPLE_USERS}
        submitLabel="Send invite"
        onAddUser={async ({ user }) => setInvited(getDisplayName(user))}
        onSubmitText={inviteAddress}
      />
      <output>{invited}</output>
    </Specimen>
  );
}
