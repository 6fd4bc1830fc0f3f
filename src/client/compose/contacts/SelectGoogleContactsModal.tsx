import { useEffect, useState } from 'react';
import { getFullName, getUserEmail, isInvitedUser, isRegisteredUser } from '#common/users/utils/userPropertyUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { FormInput } from '../../components/form/fields/FormInput.tsx';
import { withQuery } from '../../routing/locationUtils.ts';
import { navigateToUrl } from '../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { useLocation } from '../../routing/routerHooks.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getUserContacts } from '../../user/contacts/userContactsSelector.ts';
import { getCurrentUserGoogleContacts } from '../../user/google/googleActions.ts';
import {
  hasGoogleContactsScopeSelector,
  isGoogleContactsError,
  isGoogleContactsFetching,
} from '../../user/google/googleContactsSelector.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { addAndRemoveRecipients } from '../composeModalActions.ts';
import { getRecipients } from '../composeModalSelector.ts';
import { ContactsList } from './ContactsList.tsx';
import { SyncGoogleContactsButton } from './GoogleContactsButton.tsx';
import { useContactListSelectionHandler } from './useContactListSelectionHandler.ts';

/** Anybody can be invited to a board, but only newcomers to the application. */
type PickerProps = { isShare: boolean };

const contactIsAlreadyInvited = (contact: object) => isInvitedUser(contact) || isRegisteredUser(contact);

const matches = (contact: object, filter: string) =>
  fold([getFullName(contact), getUserEmail(contact)].join(' ')).includes(fold(filter.trim()));

function SelectSyncedGoogleContactsModalRoot({ isShare }: PickerProps) {
  const dispatch = useAppDispatch();
  const { query } = useLocation();
  const allContacts = useAppSelector(getUserContacts);
  const isFetching = useAppSelector(isGoogleContactsFetching);
  const hasError = useAppSelector(isGoogleContactsError);
  const [filter, setFilter] = useState('');

  const contacts = allContacts.toArray().filter((contact) => matches(contact, filter));
  const selectableEmails = contacts
    .filter((contact) => isShare || !contactIsAlreadyInvited(contact))
    .flatMap((contact) => getUserEmail(contact) || []);
  const selection = useContactListSelectionHandler(useAppSelector(getRecipients), selectableEmails);

  useEffect(() => {
    dispatch(getCurrentUserGoogleContacts()).catch(ignoreFetchFailure);
  }, [dispatch]);

  const goBack = () => dispatch(navigateToUrl(withQuery(ROUTE_PATHS.COMPOSE, query), { replaceUrl: true }));

  function apply() {
    dispatch(addAndRemoveRecipients(selection.getUpdatedContacts()));
    goBack();
  }

  return (
    <>
      <FormInput
        name="contact-filter"
        aria-label="Filter contacts"
        placeholder="Filter contacts"
        value={filter}
        onChange={(event) => setFilter(event.target.value)}
      />
      <ContactsList
        contacts={contacts}
        hasContacts={!allContacts.isEmpty()}
        fetchingContacts={isFetching}
        hasError={hasError}
        selectedContactEmails={selection.selectedContactEmails}
        selectableContactEmails={selectableEmails}
        disabledContactMessage="Already invited"
        toggleContact={selection.toggleContact}
        onRetry={() => dispatch(getCurrentUserGoogleContacts({ force: true })).catch(ignoreFetchFailure)}
      />
      <div className="actions">
        <span>
          <LinkButton onClick={selection.onSelectAll}>Select all</LinkButton> ·{' '}
          <LinkButton onClick={selection.onDeselectAll}>Deselect all</LinkButton>
        </span>
        <StyledButton onClick={goBack}>Back</StyledButton>
        <StyledButton className="primary" onClick={apply}>
          Done
        </StyledButton>
      </div>
    </>
  );
}

const GoogleContactsSyncRequiredModal = () => (
  <>
    <p>You must first sync your Google contacts</p>
    <SyncGoogleContactsButton />
  </>
);

export function SelectGoogleContactsModal(props: PickerProps) {
  const hasScope = useAppSelector(hasGoogleContactsScopeSelector);

  return (
    <>
      <h2>Choose Google contacts to invite</h2>
      {hasScope ? <SelectSyncedGoogleContactsModalRoot {...props} /> : <GoogleContactsSyncRequiredModal />}
    </>
  );
}
