import { fireEvent, screen } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { GOOGLE_SCOPES } from '#common/auth/googleUtils.ts';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { stateAfter } from '../testing/stateAfter.ts';
import { setCurrentUser } from '../user/currentUserActions.ts';
import { loadUser } from '../user/userActions.ts';
import { ComposeEmailForm } from './ComposeEmailForm.tsx';
import { convertFancyQuotes } from './composeMessageUtils.ts';
import { addAndRemoveRecipients } from './composeModalActions.ts';
import { getRecipients } from './composeModalSelector.ts';
import { readBoardShare } from './composeRoute.ts';
import { ContactsList } from './contacts/ContactsList.tsx';
import { SelectGoogleContactsModal } from './contacts/SelectGoogleContactsModal.tsx';

const http = vi.hoisted(() => vi.fn());
vi.mock('../utils/services/http/http.ts', () => ({ http }));
vi.mock('../routing/routerHooks.ts', () => ({ useLocation: () => ({ query: {} }) }));

beforeEach(() => void http.mockReset());

const withRecipients = (...addedRecipients: string[]) => addAndRemoveRecipients({ addedRecipients });

it.each([
  [{}, undefined],
  [{ flow: 'share' }, { boardId: 'current', type: 'edit' }],
  [
    { flow: 'share', id: 'other', type: 'comment' },
    { boardId: 'other', type: 'comment' },
  ],
  [
    { flow: 'share', type: 'constructor' },
    { boardId: 'current', type: 'view' },
  ],
])('reads the query %j', (query, expected) => {
  expect(readBoardShare(query, 'current')).toEqual(expected);
});

it('makes quotes typographic, but not the marks of measures', () => {
  expect(convertFancyQuotes(`"Don't" use 'these' words`)).toBe('“Don’t” use ‘these’ words');
  expect(convertFancyQuotes('a 6" pot')).toBe('a 6" pot');
});

it('keeps the order of the recipients, and removes only those who were there', () => {
  const changes = { addedRecipients: ['di', 'bo', 'di', 'cy'], removedRecipients: ['ann', 'bo', 'cy'] };
  const state = stateAfter(withRecipients('ann', 'bo', 'eve'), addAndRemoveRecipients(changes));
  expect(getRecipients(state)).toEqual(['eve', 'di', 'cy']);
});

describe('the form', () => {
  const form = <ComposeEmailForm heading="Invite" share={{ boardId: 'b', type: 'comment' }} onSent={() => {}} />;
  const getField = () => screen.getByLabelText<HTMLInputElement>('Recipients');
  const type = (value: string) => fireEvent.change(getField(), { target: { value } });
  const press = (key: string) => fireEvent.keyDown(getField(), { key });

  it('takes no more than 20 recipients out of a paste', () => {
    const { store } = renderWithStores(form);
    type(Array.from({ length: 25 }, (_, index) => `${index}@a.org`).join(', '));
    press('Enter');
    expect(getRecipients(store.getState())).toHaveLength(20);
  });

  it('makes one pill of each address, and leaves other text in the field', () => {
    const { store } = renderWithStores(form, loadUser({ _id: 'bo', email: 'bo@a.org', name: { displayName: 'Bo' } }));
    type('al@a.org,');
    type('BO@a.org cy@a.org cy@a.org di@a.org');
    press(' ');
    press('Backspace');
    type(' nobody');
    press(',');
    press('Backspace');

    expect(getRecipients(store.getState())).toEqual(['al@a.org', 'BO@a.org', 'cy@a.org']);
    expect(screen.getByTitle('Remove BO@a.org').textContent).toBe('Bo (a.org)');
    expect(getField().value).toBe('nobody');
  });

  it('collapses a long list, and takes no more than twenty', () => {
    renderWithStores(form, withRecipients(...Array.from({ length: 20 }, (_, index) => `${index}@a.org`)));
    expect(getField().disabled).toBe(true);
    fireEvent.click(screen.getByText('15 more recipients...'));
    fireEvent.click(screen.getByTitle('Remove 0@a.org'));
    expect(getField().disabled).toBe(false);
  });

  it('sends the address that is still being typed, and keeps the draft when that is refused', async () => {
    http.mockRejectedValue({ response: { data: { error: { message: 'Not today' } } } });
    const { store } = renderWithStores(form, withRecipients('bo@a.org'));
    type('cy@a.org');
    fireEvent.click(screen.getByText('Send invite'));

    await screen.findByText('Not today');
    expect(http.mock.lastCall?.[0].data).toMatchObject({ addNewUserEmails: ['bo@a.org', 'cy@a.org'], permissions: 9 });
    expect(getRecipients(store.getState())).toHaveLength(2);
  });
});

it('takes the recipients from the ticked contacts, of which "all" are the shown newcomers', async () => {
  const contact = (email: string, fields = {}) => ({ resourceName: email, email, ...fields });
  http.mockResolvedValue([
    contact('ann@home.org'),
    contact('bo@home.org'),
    contact('cy@work.org'),
    contact('di@work.org', { isRegistered: true }),
  ]);
  const { store } = renderWithStores(
    <SelectGoogleContactsModal isShare={false} />,
    setCurrentUser({ _id: 'me', clientId: '00000a', googleScopes: [GOOGLE_SCOPES.contacts_read_only] }),
    withRecipients('ann@home.org', 'typed@a.org'),
  );

  fireEvent.click(await screen.findByText('ann@home.org'));
  fireEvent.change(screen.getByLabelText('Filter contacts'), { target: { value: 'WORK' } });
  fireEvent.click(screen.getByText('Select all'));
  fireEvent.click(screen.getByText('Done'));
  expect(getRecipients(store.getState())).toEqual(['typed@a.org', 'cy@work.org']);
});

it('keeps showing the contacts that it holds when a refresh has failed', () => {
  renderWithStores(
    <ContactsList
      contacts={[{ resourceName: 'ann', email: 'ann@home.org' }]}
      hasContacts
      hasError
      fetchingContacts={false}
      selectedContactEmails={[]}
      selectableContactEmails={['ann@home.org']}
      disabledContactMessage=""
      toggleContact={vi.fn()}
      onRetry={vi.fn()}
    />,
  );
  expect(screen.getByRole('button').textContent).toContain('ann@home.org');
});
