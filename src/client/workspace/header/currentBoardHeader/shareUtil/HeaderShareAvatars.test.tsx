import { expect, it, vi } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { loadUser } from '#client/user/userActions.ts';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { HeaderShareAvatars } from './HeaderShareAvatars.tsx';
import { HeaderShareButtonUtil } from './HeaderShareButtonUtil.tsx';

vi.mock('#client/user/userService.ts', () => ({ fetchUsersById: () => async () => {} }));

it.each<[string, Record<string, number>, string[], string[]]>([
  ['nobody where the owner is alone', { bob: -1 }, [], []],
  ['who is here first, by link too', { cy: 15 }, ['dan', 'cy'], ['cy here', 'dan here', 'bob', 'ada']],
  ['a person whose address is not known after the others', { abe: 1, cy: 1 }, [], ['bob', 'cy', 'Abe', 'ada']],
  [
    'four of seven, and the count of the rest',
    { cy: 1, dan: 1, eve: 1, fay: 1, gus: 1 },
    [],
    ['bob', 'cy', 'dan', 'eve', '+3'],
  ],
])('shows %s', (_name, acl, viewerIds, expected) => {
  const { container } = renderWithStores(
    <HeaderShareAvatars />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    ...['ada', 'bob', 'cy', 'dan', 'eve', 'fay', 'gus'].map((_id) => loadUser({ _id, email: _id })),
    loadUser({ _id: 'abe', name: { displayName: 'Abe' } }),
    loadTestElements(
      { id: 'home', elementType: 'BOARD', acl: { ada: 31, bob: 15 } },
      { id: 'board', elementType: 'BOARD', location: onCanvas('home'), acl },
    ),
    currentBoardIdSet({ boardId: 'board' }),
    ...viewerIds.map((userId) => userNavigate({ userId, newBoardId: 'board', previousBoardId: null, persist: false })),
  );

  const shown = [...container.querySelectorAll('.UserAvatar')].map((node) =>
    node.matches('.UserAvatarCount') ? node.textContent : node.ariaLabel + (node.matches('.active') ? ' here' : ''),
  );
  expect(shown.toReversed()).toEqual(expected);
});

it.each([
  [1000, true, 2],
  [999, true, 0],
  [999, false, 2],
])('in a window %i wide, with a link: %s, shows %i people beside the button', (width, published, count) => {
  vi.stubGlobal('innerWidth', width);
  const { container } = renderWithStores(
    <HeaderShareButtonUtil />,
    setCurrentUser({ _id: 'ada', clientId: '00000a' }),
    loadTestElements(
      { id: 'home', elementType: 'BOARD', acl: { ada: 31 } },
      { id: 'board', elementType: 'BOARD', location: onCanvas('home'), acl: { bob: 15 }, content: { published } },
    ),
    currentBoardIdSet({ boardId: 'board' }),
  );
  expect(container.querySelectorAll('.UserAvatar')).toHaveLength(count);
  expect(container.querySelectorAll('.HeaderShareAvatar')).toHaveLength(published ? 1 : 0);
});
