import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { visibleConnectionStatusChanged } from '#client/offline/visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { loadTestElements, updateElementAcl } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { stateAfter } from '#client/testing/stateAfter.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { loadUser } from '#client/user/userActions.ts';
import { loadBoardPermissions } from '#client/utils/permissions/permissionsActions.ts';
import { getCurrentBoardPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { asyncResourceFetchError } from '#client/utils/services/http/asyncResource/asyncResourceActions.ts';
import { startPublishPreviewMode } from '#client/workspace/preview/previewActions.ts';
import { getPublishedBreadcrumbIds } from '#client/workspace/preview/previewBreadcrumbSelector.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { BOARD_ERROR } from '#common/error/errorConstants.ts';
import { CurrentBoardHeader } from '../CurrentBoardHeader.tsx';
import { BoardEditorAddSection } from './editors/BoardEditorAddSection.tsx';
import { BoardEditorsSection } from './editors/BoardEditorsSection.tsx';
import { submitAddEditorInputText } from './editors/boardEditorPanelActions.ts';
import { getAccessChoices } from './editors/boardEditorPermissionUtils.ts';
import { PublishBoardSection } from './publish/PublishBoardSection.tsx';
import { loadPublishedBoardViewers } from './viewers/publishedBoardViewersReducer.ts';
import { sortedCurrentBoardPublishLinkViewersSelector } from './viewers/publishedBoardViewersSelector.ts';

const http = vi.hoisted(() => vi.fn());
vi.mock('#client/utils/services/http/http.ts', () => ({ http }));

// Every change fails. The one request that only reads is that for the viewers.
beforeEach(() => {
  http.mockReset().mockImplementation(async ({ method }) => {
    if (method) throw new Error('offline');
    return { data: { views: [], guestViews: [] } };
  });
});

const aclId = `p_${'a'.repeat(14)}`;
const link = { id: 'link', aclId, boardId: 'board', value: 15, status: 'ACTIVE' } as const;

/** Ada's published board in her home, with a column and a board in that. */
const published = (value: number, boardId = 'board') => [
  setCurrentUser({ _id: 'ada', clientId: '00000a' }),
  loadTestElements(
    { id: 'home', elementType: 'BOARD', acl: { ada: 31 } },
    {
      id: 'board',
      elementType: 'BOARD',
      location: onCanvas('home'),
      acl: { [aclId]: value },
      content: { published: true, publicEditEnabled: value === 15 },
    },
    { id: 'column', elementType: 'COLUMN', location: onCanvas('board') },
    { id: 'inner', elementType: 'BOARD', location: onCanvas('column') },
  ),
  currentBoardIdSet({ boardId }),
];

it.each([
  ['bo@a.org nonsense', 'nonsense is an invalid email'],
  ['nobody at all', 'nobody at all is an invalid email'],
  ['bo@ some@nonsense', 'Multiple emails are invalid'],
  [Array.from({ length: 21 }, (_, index) => `${index}@a.org`).join(), 'A maximum of 20 users can be added at once'],
])('invites nobody for %.20s', async (text, message) => {
  await expect(submitAddEditorInputText('board', text)).rejects.toThrow(message);
  expect(http).not.toHaveBeenCalled();
});

const bo = { isRegistered: true, name: { givenName: 'Bo' } };

it.each([
  [31, bo, 15, ['Make Bo the owner of this board', 'Remove Bo from this board']],
  [15, bo, 15, ['Remove Bo from this board']],
  [31, { isInvited: true }, 15, ['Remove this user from this board']],
  [31, bo, 9, ['Give Bo full edit access', 'Remove Bo from this board']],
  [31, bo, -1, ['Unblock Bo']],
])('offers who holds %i these choices about %j with %i', (own, user, permission, labels) => {
  expect(getAccessChoices({ user, permission, isCurrentUser: false }, own).map(({ label }) => label)).toEqual(labels);
});

it('says it shortly in the sheet of a phone', () => {
  const choices = getAccessChoices({ user: bo, permission: 15, isCurrentUser: false }, 31, true);
  expect(choices.map(({ label }) => label)).toEqual(['Make Bo the owner', 'Remove Bo']);
});

it.each([/^Editable link/, /^Allow editing/])('leaves %s on when the request to switch it off fails', async (name) => {
  renderWithStores(
    <PublishBoardSection boardId="board" />,
    ...published(15),
    loadBoardPermissions({ permissions: [link] }),
  );
  const toggle = screen.getByRole<HTMLInputElement>('switch', { name });

  fireEvent.click(toggle);
  expect(toggle.checked).toBe(false);
  await screen.findByText('Something went wrong, please try again');
  expect(toggle.checked).toBe(true);
});

it('ends where the last of two quick clicks has put a switch', async () => {
  http.mockResolvedValue({ data: {} });
  renderWithStores(
    <PublishBoardSection boardId="board" />,
    ...published(15),
    loadBoardPermissions({ permissions: [link] }),
  );
  const toggle = screen.getByRole('switch', { name: /^Allow editing/ });

  for (let click = 0; click < 2; click++) fireEvent.click(toggle);
  const getMethods = () => http.mock.calls.flatMap(([{ method }]) => method ?? []);
  await waitFor(() => expect(getMethods()).toEqual(['delete', 'post']));
});

it('shows the link and the people to who only edits the board, and lets them pass on the link alone', async () => {
  http.mockResolvedValue({ data: { editors: [], users: {}, permissions: [] } });
  renderWithStores(
    <div id="app">
      <div className="Workspace workspace-ready">
        <BoardEditorAddSection boardId="board" />
        <BoardEditorsSection boardId="board" />
        <PublishBoardSection boardId="board" />
      </div>
    </div>,
    setCurrentUser({ _id: 'cy', clientId: '00000c', isEmailVerified: true }),
    ...['ada', 'bo', 'cy'].map((_id) => loadUser({ _id, email: `${_id}@a.org` })),
    loadTestElements(
      { id: 'home', elementType: 'BOARD', acl: { ada: 31, cy: 15 } },
      {
        id: 'board',
        elementType: 'BOARD',
        location: onCanvas('home'),
        acl: { bo: 31, [aclId]: 15 },
        content: { published: true, publicEditEnabled: true, publishedPasswordProtected: true },
      },
    ),
    currentBoardIdSet({ boardId: 'board' }),
    loadBoardPermissions({ permissions: [link] }),
  );

  expect(screen.getByLabelText<HTMLInputElement>('Link').value).toMatch(/\/board\?p=link$/);
  expect(screen.getByText(/asks for a password/)).toBeTruthy();
  expect(screen.queryByRole('switch', { name: /link|editing|password/i })).toBeNull();
  expect(screen.queryByRole('button', { name: 'Reset link' })).toBeNull();

  const pressStatusOf = (email: string) =>
    fireEvent.click(within(screen.getByText(email).closest('li') as HTMLElement).getByRole('button'));
  pressStatusOf('bo@a.org');
  screen.getByText("You don't have permission to change the access of other users");
  pressStatusOf('cy@a.org');
  screen.getByRole('button', { name: 'Go to that board to change their access' });

  fireEvent.change(screen.getByRole('combobox'), { target: { value: 'dee@a.org' } });
  fireEvent.click(screen.getByRole('button', { name: 'Send invite' }));
  await screen.findByText('The link to this board has been sent.');
});

it('does not offer a link that has since been replaced', () => {
  const former = loadBoardPermissions({ permissions: [{ ...link, aclId: `p_${'b'.repeat(14)}` }] });
  renderWithStores(<PublishBoardSection boardId="board" />, ...published(1), former);
  expect(screen.getByLabelText<HTMLInputElement>('Link').value).toMatch(/\/board\?p=\.\.\.$/);
});

it('no longer asks whether to reset a link that somebody else has reset meanwhile', () => {
  const { store } = renderWithStores(
    <PublishBoardSection boardId="board" />,
    ...published(1),
    loadBoardPermissions({ permissions: [link] }),
  );
  fireEvent.click(screen.getByText('Reset link'));
  screen.getByRole('heading', { name: 'Warning' });

  const next = { ...link, id: 'next', aclId: `p_${'c'.repeat(14)}` };
  act(() => {
    store.dispatch(updateElementAcl({ id: 'board', acl: { [next.aclId]: 1 } }));
    store.dispatch(loadBoardPermissions({ permissions: [next] }));
  });
  expect(screen.queryByRole('heading', { name: 'Warning' })).toBeNull();
  expect(screen.getByLabelText<HTMLInputElement>('Link').value).toMatch(/p=next$/);
});

it('says that a link which is not known yet waits for a connection', () => {
  renderWithStores(
    <PublishBoardSection boardId="board" />,
    ...published(1),
    visibleConnectionStatusChanged('disconnected'),
  );
  expect(screen.getByText(/^No connection/)).toBeTruthy();
  expect(screen.queryByLabelText('Link')).toBeNull();
});

it('offers to share no board whose password is asked for', () => {
  const { store } = renderWithStores(<CurrentBoardHeader isAlone={false} />, ...published(15));
  expect(screen.getByRole('button', { name: 'Share' })).toBeTruthy();
  const error = { id: 'board', code: BOARD_ERROR.PASSWORD_PROTECTED };
  act(() => void store.dispatch(asyncResourceFetchError('boards', [error], 1)));
  expect(screen.queryByRole('button', { name: 'Share' })).toBeNull();
});

it("keeps each board's viewers, the latest first, and follows those who arrive", () => {
  const view = (_id: string, lastView: number) => ({ elementId: 'board', viewer: { _id }, lastView, viewCount: 1 });
  const arrival = { remote: true, newBoardId: 'board', activity: { isNewBoardShared: true } };
  const arrivals = [
    { ...arrival, type: 'USER_GUEST_NAVIGATE', deviceId: 'phone', timestamp: 4 },
    { ...arrival, type: 'USER_NAVIGATE', userId: 'bo', permission: 1, timestamp: 5 },
    { ...arrival, type: 'USER_GUEST_NAVIGATE', deviceId: 'phone', timestamp: 6 },
    { ...arrival, type: 'USER_NAVIGATE', userId: 'cy', permission: 15, timestamp: 7 },
  ];
  const state = stateAfter(
    ...published(1),
    loadPublishedBoardViewers('board', { views: [view('ada', 3), view('bo', 1), view('cy', 2)], guestViews: [] }),
    loadPublishedBoardViewers('inner', { views: [], guestViews: [] }),
    ...arrivals,
  );
  expect(sortedCurrentBoardPublishLinkViewersSelector(state).map(({ id }) => id)).toEqual(['phone', 'bo', 'cy']);
});

it("gives the owner a visitor's rights and way back in the preview", () => {
  const state = stateAfter(...published(9, 'inner'), startPublishPreviewMode('inner'));
  expect(getCurrentBoardPermissions(state)).toBe(9);
  expect(getPublishedBreadcrumbIds(state)).toEqual(['board', 'inner']);
});

it('leads back through all boards above one that the preview has reached by another way than its start', () => {
  const state = stateAfter(
    loadTestElements(
      { id: 'start', elementType: 'BOARD' },
      { id: 'upper', elementType: 'BOARD', location: undefined },
      { id: 'lower', elementType: 'BOARD', location: onCanvas('upper') },
    ),
    currentBoardIdSet({ boardId: 'lower' }),
    startPublishPreviewMode('start'),
  );
  expect(getPublishedBreadcrumbIds(state)).toEqual(['upper', 'lower']);
});
