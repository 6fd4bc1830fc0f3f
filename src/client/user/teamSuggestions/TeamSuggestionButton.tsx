import { getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { isConnectedContact } from '../contacts/userContactsUtils.ts';
import { getDisplayName } from '../userUtil.ts';

export type AddUser = (person: { userEmail: string | undefined }) => void;

export function TeamSuggestionButton({ contact, addUser }: { contact: object; addUser: AddUser }) {
  const userEmail = getUserEmail(contact);
  return (
    <LinkButton onClick={() => addUser({ userEmail })}>
      {isConnectedContact(contact) ? getDisplayName(contact) : userEmail}
    </LinkButton>
  );
}
