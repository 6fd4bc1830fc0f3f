import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { getGivenName } from '#common/users/utils/userPropertyUtils.ts';
import { UserSelectionInput } from './UserSelectionInput.tsx';

it.each([
  ['mi', 2, 'Mira'],
  ['mira@new.org', 1, 'mira@new.org'],
])('sends the invite for %j at Return number %i, to %s', async (text, returns, invited) => {
  const invite = vi.fn();
  renderWithStores(
    <UserSelectionInput
      users={[{ _id: 'mira', email: 'mira@new.org.uk', name: { givenName: 'Mira' } }]}
      submitLabel="Send invite"
      onAddUser={async ({ user }) => invite(getGivenName(user))}
      onSubmitText={async ({ inputText }) => invite(inputText)}
    />,
  );
  fireEvent.change(screen.getByRole('combobox'), { target: { value: text } });
  for (let count = 1; count <= returns; count++) {
    expect(invite).not.toHaveBeenCalled();
    fireEvent.submit(screen.getByRole('combobox'));
  }
  await waitFor(() => expect(invite).toHaveBeenCalledWith(invited));
});
