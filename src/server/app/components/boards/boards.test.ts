import { uniq } from 'es-toolkit';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import type { BoardsResponse } from '#common/api/elementsApi.ts';
import type { PermissionTokenResponse, PermissionTokensResponse } from '#common/api/permissionsApi.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { delay } from '#common/utils/lib/delay.ts';
import type { TestAccount } from '#server/testing/apiClient.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { ROUTES } from '../../routes.ts';

let service: TestService;
let seed: TestService['seed'];
let owner: TestAccount;
let other: TestAccount;

beforeAll(async () => {
  service = await startTestService();
  seed = service.seed;
  [owner, other] = await Promise.all([service.signUp(), service.signUp()]);
});
afterAll(() => service.close());

const addBoard = (parentId = owner.homeId) => seed.add('BOARD', parentId, { acl: { [owner.userId]: 31 } });
const read = async (route: string, account?: TestAccount) =>
  (await service.request<BoardsResponse>(route, { token: account?.token })).body;
const readBoards = (query: string, account?: TestAccount) => read(`elements/boards?ids=${query}`, account);
const expectIds = ({ elements }: BoardsResponse, ids: string[]) =>
  expect(Object.keys(elements).sort()).toEqual(ids.sort());

describe('a board', () => {
  it('comes with what lies on it, without its trash, and with the next boards or the ancestors when asked', async () => {
    const board = addBoard();
    const column = seed.add('COLUMN', board);
    const child = addBoard(column);
    const childNote = seed.add('CARD', child);
    const trashedColumn = seed.add('COLUMN', board);
    seed.add('CARD', trashedColumn);
    seed.move(trashedColumn, `${board}-trash`, 'TRASH');
    const linked = addBoard();
    const linkedNote = seed.add('CARD', linked);
    const contents = [column, child, linked, seed.add('ALIAS', board, { content: { linkTo: linked } })];

    expectIds(await readBoards(board, owner), [board, ...contents]);
    expectIds(await readBoards(`${board}&loadNextBoards=true&excludeSelf=true`, owner), [
      ...contents,
      childNote,
      linkedNote,
    ]);
    expectIds(await readBoards(`${childNote}&loadAncestors=true`, owner), [
      childNote,
      child,
      column,
      board,
      owner.homeId,
    ]);
  });

  it('comes with word of the boards that its shortcuts lead to in vain, or into the trash', async () => {
    const [board, outer, deleted] = [addBoard(), addBoard(), addBoard()];
    const inner = addBoard(outer);
    seed.move(outer, `${owner.homeId}-trash`, 'TRASH');
    seed.move(deleted, owner.homeId, 'DELETED');
    const aliases = [inner, deleted].map((linkTo) => seed.add('ALIAS', board, { content: { linkTo } }));

    const answer = await readBoards(board, owner);
    expectIds(answer, [board, ...aliases, inner, outer, owner.homeId]);
    expect(Object.values(answer.errors)).toMatchObject([{ id: deleted, code: 'BOARD_DELETED' }]);
  });

  it('takes the children of a column that becomes a board off the board around it', async () => {
    const board = addBoard();
    const column = seed.add('COLUMN', board);
    const note = seed.add('CARD', column);
    seed.change(column, { elementType: 'BOARD' });
    expectIds(await readBoards(board, owner), [board, column]);
    expectIds(await readBoards(column, owner), [column, note]);
  });

  it('is refused with a lasting code, without failing the others', async () => {
    const [trashed, deleted] = [addBoard(), addBoard()];
    seed.move(trashed, `${owner.homeId}-trash`, 'TRASH');
    seed.move(deleted, owner.homeId, 'DELETED');

    const answer = await readBoards(`${[trashed, deleted, 'unknown', other.homeId]}`, owner);
    expectIds(answer, [trashed]);
    expect(Object.values(answer.errors).map(({ id, code }) => [id, code])).toEqual([
      [deleted, 'BOARD_DELETED'],
      ['unknown', 'BOARD_NOT_FOUND'],
      [other.homeId, 'BOARD_ACCESS_DENIED'],
    ]);
    expectIds(await read(`elements?ids=${trashed}&ids=${deleted}&ids[]=unknown`, owner), [trashed]);
  });

  it('is refreshed with what changed, what moved away and what is gone', async () => {
    const [board, sharedToo] = [addBoard(), addBoard()];
    for (const id of [board, sharedToo]) seed.grant(id, other.userId, 15);
    const add = () => seed.add('CARD', board);
    const [edited, deleted, trashed, hidden] = [add(), add(), add(), add(), add()];
    const column = seed.add('COLUMN', board);
    const inColumn = seed.add('CARD', column);
    const original = seed.add('CARD', owner.homeId);
    seed.add('CLONE', board, { content: { linkTo: original } });

    await delay(5);
    const { headers } = await service.request(`elements/boards?ids=${board}`, other);
    for (const id of [edited, original]) seed.change(id, { content: { textContent: 'new' } });
    seed.move(deleted, board, 'DELETED');
    seed.move(trashed, `${board}-trash`, 'TRASH');
    seed.move(hidden, owner.homeId);
    seed.move(column, sharedToo);

    const answer = await readBoards(`${board}&afterTimestamp=${headers.get('quorvine-com-data-fetched-time')}`, other);
    expectIds(answer, [edited, original, trashed, column, inColumn]);
    expect(answer.removedIds.sort()).toEqual([deleted, hidden].sort());
  });
});

describe("another user's board", () => {
  it('is closed to every route, whoever the caller claims to be', async () => {
    const board = seed.add('BOARD', owner.homeId, { content: { title: 'classified' }, acl: { [owner.userId]: 31 } });
    const note = seed.add('CARD', board, { content: { textContent: 'classified' } });
    seed.add('ALIAS', other.homeId, { content: { linkTo: board } });
    service.stores.history.recordView(other.userId, board, Date.now());
    const ownLink = seed.publish(other.homeId);
    const tokens = await service.stores.permissionTokens.issue(ownLink);
    const claims = `userId=${owner.userId}&email=${owner.email}&tokens=${tokens}`;
    const query = `ids=${[board, note, other.homeId]}&elementId=${note}&query=classified&loadAncestors=true&loadNextBoards=true&${claims}`;
    const paths = ROUTES.filter(({ method, path }) => method === 'GET' && path !== 'auth/clear-session').flatMap(
      ({ path }) => [board, ownLink.id].map((id) => path.replace(/:\w+/g, id)),
    );
    const routes = uniq(paths).flatMap((path) => [`${path}?${query}`, `${path}?${query}&afterTimestamp=1`]);
    const askEveryRoute = (token?: string) =>
      Promise.all(routes.map(async (route) => (await service.request(route, { token })).body)).then(JSON.stringify);

    expect(await askEveryRoute(other.token)).not.toContain('classified');
    expect(await askEveryRoute()).not.toContain('classified');
    expect(await askEveryRoute(owner.token)).toContain('classified');
    expect((await read(`elements?ids=${note}`, other)).elements).toEqual({
      [note]: { _id: note, elementType: 'SKELETON' },
    });
  });

  it('shows, when shared, neither the boards above, nor a blocked one below, nor where an original lies', async () => {
    const board = addBoard();
    seed.grant(board, other.userId, 1);
    const blocked = addBoard(board);
    seed.grant(blocked, other.userId, ACCESS_BITS.BLOCKED);
    seed.add('CARD', blocked);
    const original = seed.add('CARD', owner.homeId, { content: { textContent: 'shown' } });
    const clone = seed.add('CLONE', board, { content: { linkTo: original } });

    const answer = await readBoards(`${board}&loadAncestors=true&loadNextBoards=true`, other);
    expectIds(answer, [board, clone, original]);
    const served = { _id: original, elementType: 'CARD', content: { textContent: 'shown' }, meta: {} };
    expect(answer.elements[original]).toEqual(served);
    expect((await read(`elements?ids=${original}&loadAncestors=true`, other)).elements).toEqual({ [original]: served });
  });
});

describe('a link', () => {
  const fetchToken = async (id: string, elementId: string) =>
    (await service.request<PermissionTokenResponse>(`permissions/token/${id}?elementId=${elementId}`)).body;

  it("opens the boards under it to a guest, without other people's entries and addresses", async () => {
    const board = addBoard();
    const link = seed.publish(board);
    const child = addBoard(board);
    const mention = { id: owner.userId, name: 'Ada', email: owner.email, shareCount: 1 };
    const textContent = { blocks: [], entityMap: { 0: { type: 'mention', data: { mention } } } };
    const note = seed.add('CARD', child, { content: { textContent } });

    const { token } = await fetchToken(link.id, child);
    const answer = await readBoards(`${child}&loadAncestors=true&tokens=${token}`);
    expectIds(answer, [board, child, note]);
    expect(answer.elements[board]).toHaveProperty('acl', { [link.aclId]: 1 });
    expect(JSON.stringify(answer)).toContain('Ada');
    expect(JSON.stringify(answer)).not.toMatch(/email|shareCount/);
    expect((await fetchToken(link.id, owner.homeId)).error.code).toBe('BOARD_ACCESS_DENIED');

    const route = `permissions/token/?ids=${link.id},dead&elementIds=${note},${owner.homeId}`;
    const { tokens } = (await service.request<PermissionTokensResponse>(route)).body;
    expect(tokens).toMatchObject([{ permissionId: link.id, elementIds: [note] }]);
  });

  it('keeps counting for the session that showed it, until it gets a password or is revoked', async () => {
    const board = addBoard();
    const link = seed.publish(board);
    const getRefusal = async () => (await readBoards(board, other)).errors[board]?.code;
    const headers = { 'quorvine-com-permission-tokens': `junk,${(await fetchToken(link.id, board)).token}` };

    await service.request('users/me', { token: other.token, headers });
    expect(await getRefusal()).toBeUndefined();
    service.stores.permissions.save({ ...link, passwordHash: 'hash', passwordVersion: 1 });
    expect(await getRefusal()).toBe('BOARD_PASSWORD_PROTECTED');
    service.stores.permissions.save({ ...link, status: 'REVOKED' });
    expect(await getRefusal()).toBe('BOARD_ACCESS_DENIED');
  });
});
