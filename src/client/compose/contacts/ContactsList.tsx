import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { getFullName, getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { Checkbox } from '../../components/form/fields/Checkbox.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { SimpleUserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { classNames } from '../../utils/classNames.ts';
import './ContactsList.scss';

type Selection = {
  selectedContactEmails: readonly string[];
  selectableContactEmails: readonly string[];
  disabledContactMessage: string;
  toggleContact: (email: string) => void;
};

type ContactsListProps = Selection & {
  /** The contacts that the filter shows. */
  contacts: readonly object[];
  hasContacts: boolean;
  fetchingContacts: boolean;
  hasError: boolean;
  onRetry: () => void;
};

function ContactEntry({ contact, ...selection }: Selection & { contact: object }) {
  const email = getUserEmail(contact) ?? '';
  const isSelected = selection.selectedContactEmails.includes(email);
  const isDisabled = !selection.selectableContactEmails.includes(email);
  const details = isDisabled ? selection.disabledContactMessage : email;

  return (
    <Button
      className={classNames('ContactEntry', { disabled: isDisabled })}
      aria-pressed={isSelected}
      disabled={isDisabled}
      onClick={() => selection.toggleContact(email)}
    >
      <Checkbox checked={isSelected} />
      <SimpleUserAvatar user={contact} size={AVATAR_SIZES.REGULAR_SMALL} />
      <span className="name">{getFullName(contact)}</span>
      <span className="details">{email ? details : 'No email'}</span>
    </Button>
  );
}

/** A failed refresh leaves the contacts that are held. */
function ListContent({ contacts, hasContacts, fetchingContacts, hasError, onRetry, ...selection }: ContactsListProps) {
  if (fetchingContacts) {
    return (
      <p>
        <Spinner /> Loading your contacts...
      </p>
    );
  }
  if (!hasContacts) {
    return (
      <p>
        {hasError ? 'There was an error syncing Google contacts.' : "We couldn't find any Google contacts."}
        <LinkButton onClick={onRetry}>Try again</LinkButton>
      </p>
    );
  }
  if (contacts.length === 0) return <p>No contacts match filter</p>;
  return contacts.map((contact) => (
    <ContactEntry key={prop<string>('resourceName', contact)} contact={contact} {...selection} />
  ));
}

export const ContactsList = (props: ContactsListProps) => (
  <div className={classNames('ContactsList', { loading: props.fetchingContacts, error: props.hasError })}>
    <ListContent {...props} />
  </div>
);
