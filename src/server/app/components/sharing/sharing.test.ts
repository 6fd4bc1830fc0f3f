import { describe, expect } from 'vitest';
import type { BoardsResponse } from '#common/api/elementsApi.ts';
import type { BoardPermissionsResponse } from '#common/api/permissionsApi.ts';
import type { EditorsResponse, PublishResponse, ViewsResponse } from '#common/api/sharingApi.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { objectIdCreationSeconds } from '#common/utils/objectIdUtil.ts';
import { getMailedLink, getMailsTo, verifyByLink } from '#server/testing/apiClient.ts';
import { create, it, move, onCanvas, remove, type Scene, step, undo, update } from '#server/testing/sharedBoard.ts';

type Caller = { token?: string };

/** The requests of one caller about the scene's board, or another. */
function as(scene: Scene, { token }: Caller, boardId = scene.boardId) {
  const call = <Body>(method: string, route: string, body: object = {}) =>
    scene.request<Body>(`elements/${boardId}/${route}`, { token, method, body });

  return {
    call,
    get: async <Body>(route: string) => (await scene.request<Body>(`elements/${boardId}/${route}`, { token })).body,
    publish: async (route = 'publish', body?: object) =>
      (await call<PublishResponse>('POST', route, body)).body.permission,
    /** The code of the refusal, or "OPEN". */
    async open(query = '') {
      const { body } = await scene.request<BoardsResponse>(`elements/boards?ids=${boardId}&${query}`, { token });
      return body.errors?.[boardId]?.code ?? 'OPEN';
    },
  };
}

const GUEST = {};

const followLink = async (scene: Scene, permissionId: string) =>
  `tokens=${(await scene.request<{ token: string }>(`permissions/token/${permissionId}`)).body.token}`;

function verify({ stores }: Scene, ...accounts: { userId: string }[]) {
  for (const { userId } of accounts) stores.users.update(userId, { isEmailVerified: true });
}

const getAliases = ({ stores, boardId }: Scene) =>
  stores.elements.getRowsLinkingTo(boardId).flatMap((row) => (row.state === 'PRESENT' ? row.boardId : []));

/** Notifications follow a change after a pause of their own. */
const withoutNotifications = <Action extends { type: string }>(actions: Action[]) =>
  actions.filter(({ type }) => !type.startsWith('NOTIFICATIONS_'));
const typesOf = (actions: { type: string }[]) => withoutNotifications(actions).map(({ type }) => type);
const arrive = (boardId: string) => ({ type: 'USER_NAVIGATE', newBoardId: boardId, persist: true });

describe('editors', () => {
  it('lets a person in with the chosen rights, an alias at home and a mail', async ({ scene }) => {
    const { ann, bob, eve, boardId, noteId } = scene;
    verify(scene, ann, eve);
    await as(scene, ann).call('POST', 'share', { addNewUserEmails: [eve.email], permissions: 9, message: '<i>Look!' });

    const aclUpdate = { type: 'ELEMENT_UPDATE_ACL', id: boardId, acl: { [eve.userId]: 9 } };
    expect(await bob.take()).toMatchObject([aclUpdate]);
    expect(withoutNotifications(await eve.take())).toMatchObject([
      aclUpdate,
      { type: 'ELEMENT_FORCE_LOAD', id: boardId },
      { type: 'ELEMENT_CREATE', content: { linkTo: boardId } },
    ]);
    expect(getAliases(scene)).toEqual([eve.homeId]);
    expect((await getMailsTo(scene.origin, eve.email))[0]?.html).toContain('&lt;i&gt;Look!');
    expect((await eve.send(update(noteId, { textContent: 'mine' }))).status).toBe(403);
  });

  it('invites nobody who holds more than the invitation gives, and says who that is', async ({ scene }) => {
    const { ann, bob, eve } = scene;
    verify(scene, ann, bob, eve);
    const invite = (addNewUserEmails: string[], permissions: number) =>
      as(scene, ann).call('POST', 'share', { addNewUserEmails, permissions });

    const refused = await invite([eve.email, bob.email], 1);
    expect(refused).toMatchObject({ status: 400, body: { error: { message: /can edit this board already/ } } });
    expect(scene.stored(scene.boardId)?.acl).toEqual({ [ann.userId]: 31, [bob.userId]: 15 });

    await as(scene, ann).call('DELETE', `editors/${bob.userId}`);
    expect((await invite([eve.email, bob.email], 1)).status).toBe(200);
    expect(scene.stored(scene.boardId)?.acl).toEqual({ [ann.userId]: 31, [bob.userId]: 1, [eve.userId]: 1 });
  });

  it('gives people who are invited together a second each, from which their colours follow', async ({ scene }) => {
    const addNewUserEmails = Array.from({ length: 8 }, (_, index) => `${index}@example.com`);
    verify(scene, scene.ann);
    await as(scene, scene.ann).call('POST', 'share', { addNewUserEmails });
    const ids = addNewUserEmails.map((email) => scene.stores.users.getInvited(email)?._id);
    expect(new Set(ids.map((id) => objectIdCreationSeconds(id) % 8)).size).toBe(8);
  });

  it('refuses what a caller may not do, and changes nothing', async ({ scene }) => {
    const { ann, bob, eve, boardId, homeId } = scene;
    verify(scene, ann, eve);
    scene.seed.grant(boardId, eve.userId, 9);
    const before = scene.stored(boardId);
    const invite = { addNewUserEmails: ['new@example.com'] };
    const crowd = Array.from({ length: 21 }, (_, index) => `${index}@example.com`);

    const refusals = {
      'a commenter shares': [403, as(scene, eve).call('POST', 'share', invite)],
      'a commenter publishes': [403, as(scene, eve).call('POST', 'publish')],
      'a commenter removes an editor': [403, as(scene, eve).call('DELETE', `editors/${bob.userId}`)],
      'a commenter raises herself': [403, as(scene, eve).call('PUT', `editors/${eve.userId}`)],
      'an unverified editor shares': [403, as(scene, bob).call('POST', 'share', invite)],
      'an editor removes the owner': [403, as(scene, bob).call('DELETE', `editors/${ann.userId}`)],
      'an editor takes the board': [403, as(scene, bob).call('PUT', 'owner', { userId: bob.userId })],
      'a commenter as the owner': [403, as(scene, ann).call('PUT', 'owner', { userId: eve.userId })],
      'a home board is shared': [403, as(scene, ann, homeId).call('POST', 'share', invite)],
      'a home board is published': [403, as(scene, ann, homeId).call('POST', 'publish')],
      'a second owner': [400, as(scene, ann).call('POST', 'share', { ...invite, permissions: 31 })],
      '21 people': [400, as(scene, ann).call('POST', 'share', { addNewUserEmails: crowd })],
      'one unknown user': [404, as(scene, ann).call('POST', 'share', { ...invite, addUserIds: ['nobody'] })],
    } as const;

    for (const [name, [status, request]] of Object.entries(refusals)) expect((await request).status, name).toBe(status);
    expect(scene.stored(boardId)).toEqual(before);
  });

  it('stops the reads, writes and deliveries of a removed editor, until they are unblocked', async ({ scene }) => {
    const { ann, bob, boardId, noteId } = scene;
    verify(scene, ann, bob);
    await as(scene, ann).call('POST', 'share', { addUserIds: [bob.userId] });
    const link = await followLink(scene, (await as(scene, ann).publish()).id);
    await bob.send(arrive(boardId));
    await bob.take();

    await as(scene, ann).call('DELETE', `editors/${bob.userId}`);
    await ann.send(update(noteId, { textContent: 'after' }));
    expect(typesOf(await bob.take())).toEqual(['ELEMENT_UPDATE_ACL', 'ELEMENT_DELETE', 'ELEMENT_FORCE_LOAD']);
    expect(await as(scene, bob).open(link)).toBe('BOARD_ACCESS_DENIED');
    expect((await bob.send(update(noteId, { textContent: 'mine' }))).status).toBe(403);
    expect(getAliases(scene)).toEqual([]);

    await as(scene, ann).call('PUT', `editors/${bob.userId}`);
    expect((await bob.send(update(noteId, { textContent: 'back' }))).status).toBe(200);
    expect(getAliases(scene)).toEqual([bob.homeId]);

    const alias = scene.stores.elements.getRowsLinkingTo(boardId).find(({ state }) => state === 'PRESENT');
    scene.seed.add('COMMENT_THREAD', alias?.id ?? '');
    await as(scene, ann).call('DELETE', `editors/${bob.userId}`);
    expect(getAliases(scene)).toEqual([bob.homeId]);
  });

  it('lets a reader leave a board inside a shared one, of which only the link then opens it', async ({ scene }) => {
    const { ann, eve, boardId } = scene;
    const innerId = scene.seed.add('BOARD', boardId);
    for (const id of [boardId, innerId]) scene.seed.grant(id, eve.userId, 1);
    const link = await followLink(scene, (await as(scene, ann, innerId).publish()).id);

    expect((await as(scene, eve, innerId).call('DELETE', `editors/${eve.userId}`)).status).toBe(200);
    expect(await as(scene, eve, innerId).open()).toBe('BOARD_ACCESS_DENIED');
    expect(await as(scene, eve, innerId).open(link)).toBe('OPEN');
    const { users } = await as(scene, ann, innerId).get<EditorsResponse>('editors');
    expect(Object.keys(users)).not.toContain(eve.userId);
  });

  it('keeps out by the outer link whoever is blocked there and leaves the inner board', async ({ scene }) => {
    const { ann, eve, boardId } = scene;
    const innerId = scene.seed.add('BOARD', boardId);
    scene.seed.grant(boardId, eve.userId, -1);
    scene.seed.grant(innerId, eve.userId, 1);
    const link = await followLink(scene, (await as(scene, ann).publish()).id);

    await as(scene, eve, innerId).call('DELETE', `editors/${eve.userId}`);
    expect(await as(scene, eve, innerId).open(link)).toBe('BOARD_ACCESS_DENIED');
  });

  it('hands a board over with the boards in it, from which the former owner can then be removed', async ({ scene }) => {
    const { ann, bob, boardId } = scene;
    const innerId = scene.seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } });
    const bobsId = scene.seed.add('BOARD', bob.homeId, { acl: { [bob.userId]: 31 } });
    await bob.send(move(bobsId, onCanvas(innerId)));

    await as(scene, ann).call('PUT', 'owner', { userId: bob.userId });
    expect(scene.stored(boardId)?.acl).toEqual({ [ann.userId]: 15, [bob.userId]: 31 });
    expect(await as(scene, ann, innerId).open()).toBe('OPEN');

    await as(scene, bob).call('DELETE', `editors/${ann.userId}`);
    expect(await as(scene, ann, innerId).open()).toBe('BOARD_ACCESS_DENIED');
  });

  it('gives the board to who signs up by the mailed link, and to others only once verified', async ({ scene }) => {
    const { ann, eve, origin } = scene;
    const eveVerification = await getMailedLink(origin, eve.email);
    verify(scene, ann);
    await as(scene, ann).call('POST', 'share', { addNewUserEmails: ['cy@example.com', 'di@example.com', eve.email] });

    const inviteCode = (await getMailedLink(origin, 'cy@example.com')).searchParams.get('inviteCode') ?? '';
    const cy = await scene.signUp({ email: 'cy@example.com', inviteCode });
    const di = await scene.signUp({ email: 'di@example.com' });
    expect(await as(scene, cy).open()).toBe('OPEN');
    expect(getAliases(scene)).toEqual([cy.homeId]);
    for (const claimant of [di, eve]) expect(await as(scene, claimant).open()).toBe('BOARD_ACCESS_DENIED');

    const getNews = (userId = '') => scene.stores.notifications.getUnviewed(userId);
    const getInvitedId = (email: string) => scene.stores.users.getInvited(email)?._id;
    for (const { email } of [di, eve]) await expect.poll(() => getNews(getInvitedId(email))).toHaveLength(1);

    await verifyByLink(await getMailedLink(origin, di.email), di);
    await verifyByLink(eveVerification, eve);
    for (const claimant of [di, eve]) {
      expect(await as(scene, claimant).open()).toBe('OPEN');
      expect(getNews(claimant.userId)).toMatchObject([{ type: 'SHARE' }]);
    }
  });

  it('tells when each editor was there, but not to those who came by a link', async ({ scene }) => {
    const { ann, bob, eve, boardId } = scene;
    const innerId = scene.seed.add('BOARD', boardId);
    await bob.send(arrive(boardId));
    await as(scene, eve).open(await followLink(scene, (await as(scene, ann).publish()).id));

    const { editors } = await as(scene, ann, innerId).get<EditorsResponse>('editors');
    expect(editors).toContainEqual({ userId: bob.userId, lastEdit: 0, lastView: 0, hasViewedParent: true });
    expect(await as(scene, eve).get('editors')).toEqual({ editors: [], users: {} });
  });
});

describe('the link', () => {
  it('opens the board and those in it, and lets signed-in visitors write while it is editable', async ({ scene }) => {
    const { ann, eve, boardId, noteId } = scene;
    const innerId = scene.seed.add('BOARD', boardId);
    const { id, aclId } = await as(scene, ann).publish('publish', { commentsEnabled: false });
    const link = await followLink(scene, id);
    const edit = async () => (await eve.send(update(noteId, { textContent: 'by link' }))).status;

    expect(await as(scene, GUEST, innerId).open(link)).toBe('OPEN');
    expect(await as(scene, GUEST, scene.homeId).open(link)).toBe('BOARD_ACCESS_DENIED');
    await as(scene, eve).open(link);
    expect(await edit()).toBe(403);

    expect(await as(scene, ann).publish('public-edit')).toMatchObject({ id, value: 15 });
    expect((await eve.take())[0]?.acl).toEqual({ [aclId]: 15 });
    await ann.take();
    expect(await edit()).toBe(200);
    expect(await ann.take()).toMatchObject([{ updates: [{ changes: { textContent: 'by link' } }] }]);

    await as(scene, ann).call('DELETE', 'public-edit');
    expect(scene.stored(boardId)?.acl?.[aclId]).toBe(1);
    expect(await edit()).toBe(403);
  });

  it('ends at once when it is unpublished, and does not come back with the next', async ({ scene }) => {
    const { ann, eve, boardId, noteId } = scene;
    const link = await followLink(scene, (await as(scene, ann).publish('public-edit')).id);
    await as(scene, eve).open(link);
    await eve.send(arrive(boardId));
    await eve.take();

    await as(scene, ann).call('DELETE', 'publish');
    await ann.send(update(noteId, { textContent: 'after' }));
    expect(typesOf(await eve.take())).toEqual(['ELEMENT_FORCE_LOAD']);
    expect((await eve.send(update(noteId, { textContent: 'mine' }))).status).toBe(403);

    expect(await as(scene, ann).publish()).toMatchObject({ value: 9 });
    expect(await as(scene, GUEST).open(link)).toBe('BOARD_ACCESS_DENIED');
  });

  it('turns away who had come by it to a board that has gone to its owner’s home', async ({ scene }) => {
    const { ann, bob, eve, boardId, seed, removeWhole } = scene;
    const aroundId = seed.add('BOARD', boardId);
    const closedId = seed.add('BOARD', aroundId, { acl: { [ann.userId]: 31, [bob.userId]: -(2 ** 31) } });
    const innerId = seed.add('BOARD', closedId);
    await as(scene, eve, innerId).open(await followLink(scene, (await as(scene, ann).publish('public-edit')).id));
    await eve.send(arrive(innerId));
    await eve.take();

    await bob.send(removeWhole(aroundId));
    expect(await eve.take()).toContainEqual(expect.objectContaining({ type: 'ELEMENT_FORCE_LOAD', id: innerId }));
  });

  it('opens only by the present password, which outlasts other changes and a reset', async ({ scene }) => {
    const owner = as(scene, scene.ann);
    const visitor = as(scene, GUEST, scene.seed.add('BOARD', scene.boardId));
    const permissionId = (await owner.publish()).id;
    const link = await followLink(scene, permissionId);

    await owner.call('PUT', 'publish/password', { permissionId, password: 'sesame' });
    expect(await visitor.open(link)).toBe('BOARD_PASSWORD_PROTECTED');
    const { body } = await visitor.call<Caller>('POST', 'validate-password', { permissionId, password: 'sesame' });
    await owner.publish('publish', { commentsEnabled: false });
    expect(await visitor.open(`tokens=${body.token}`)).toBe('OPEN');

    await owner.call('PUT', 'publish/password', { permissionId, password: 'barley' });
    expect(await visitor.open(`tokens=${body.token}`)).toBe('BOARD_PASSWORD_PROTECTED');

    const next = await owner.publish('publish/reset', { permissionId });
    const nextLink = await followLink(scene, next.id);
    expect(next).toMatchObject({ value: 1, passwordProtected: true });
    expect(await visitor.open(link)).toBe('BOARD_ACCESS_DENIED');

    await owner.call('DELETE', 'publish/password', { permissionId: next.id });
    expect(await visitor.open(nextLink)).toBe('OPEN');
  });

  it('has a new address once it is switched on again, but the former password and setting for comments', async ({
    scene,
  }) => {
    const owner = as(scene, scene.ann);
    const permissionId = (await owner.publish('publish', { commentsEnabled: false })).id;
    const link = await followLink(scene, permissionId);
    await owner.call('PUT', 'publish/password', { permissionId, password: 'sesame' });
    await owner.publish('public-edit');
    await owner.call('DELETE', 'publish');
    expect(await as(scene, GUEST).open(link)).toBe('BOARD_ACCESS_DENIED');

    const next = await owner.publish();
    expect(next).toMatchObject({ value: 1, passwordProtected: true });
    expect(next.id).not.toBe(permissionId);
    const nextLink = await followLink(scene, next.id);
    expect(await as(scene, GUEST).open(nextLink)).toBe('BOARD_PASSWORD_PROTECTED');
    expect(await as(scene, GUEST).open(link)).toBe('BOARD_ACCESS_DENIED');
    const { body } = await as(scene, GUEST).call<Caller>('POST', 'validate-password', {
      permissionId: next.id,
      password: 'sesame',
    });
    expect(await as(scene, GUEST).open(`tokens=${body.token}`)).toBe('OPEN');
  });

  it('of a board above is kept from those who manage only a board in it', async ({ scene }) => {
    const { ann, eve } = scene;
    const innerId = scene.seed.add('BOARD', scene.boardId, { acl: { [eve.userId]: 15 } });
    const permission = await as(scene, ann).publish();
    const getLinks = (caller: Caller) => as(scene, caller, innerId).get<BoardPermissionsResponse>('permissions');

    expect(await getLinks(ann)).toEqual({ permissions: [permission] });
    expect(await getLinks(eve)).toEqual({ permissions: [] });
  });

  it('remembers only the last thousand devices of guests', ({ scene: { stores, boardId } }) => {
    stores.db.transaction(() => {
      for (let time = 1; time <= 1100; time++) stores.history.recordGuestView(`device${time}`, boardId, time);
    });
    const times = stores.history.getGuestViews(boardId).map(({ lastView }) => lastView);
    expect([times.length, Math.min(...times)]).toEqual([1000, 101]);
  });

  it('counts the views of guests and visitors, not of the invited or the anonymous', async ({ scene }) => {
    const { ann, bob, eve, boardId } = scene;
    verify(scene, eve);
    scene.seed.grant(boardId, bob.userId, 9);
    const link = await followLink(scene, (await as(scene, ann).publish()).id);
    await as(scene, eve).open(link);
    for (const person of [bob, eve]) await person.send(arrive(boardId));
    await ann.take();

    for (const query of [`${link}&deviceId=phone`, `${link}&deviceId=phone`, 'deviceId=refused']) {
      await as(scene, GUEST).open(query);
    }
    expect(typesOf(await ann.take())).toEqual(['USER_GUEST_NAVIGATE', 'USER_GUEST_NAVIGATE']);
    const views = await as(scene, ann).get<ViewsResponse>('views');
    expect(views).toMatchObject({
      views: [{ viewer: { _id: eve.userId }, viewCount: 1 }],
      guestViews: [{ deviceId: 'phone', viewCount: 2 }],
    });
    expect(views.views[0]?.viewer).not.toHaveProperty('email');

    await eve.send({ type: 'USER_UPDATE', changes: { settings: { enableAnonymousViewing: true } } });
    expect((await as(scene, ann).get<ViewsResponse>('views')).views).toEqual([]);
  });
});

describe('whoever edits a board by its link alone', () => {
  /** Eve has followed an editable link, and given its password if it has one. */
  async function letEveEdit(scene: Scene, password?: string) {
    const { ann, eve, boardId } = scene;
    verify(scene, ann, eve);
    const { id: permissionId } = await as(scene, ann).publish('public-edit');
    let link = await followLink(scene, permissionId);
    if (password) {
      await as(scene, ann).call('PUT', 'publish/password', { permissionId, password });
      const { body } = await as(scene, GUEST).call<Caller>('POST', 'validate-password', { permissionId, password });
      link = `tokens=${body.token}`;
    }
    expect(await as(scene, eve).open(link)).toBe('OPEN');
    return { permissionId, before: scene.stored(boardId) };
  }

  it('changes nothing about who may come in, there or where she takes a board', async ({ scene }) => {
    const { ann, bob, eve, boardId, seed, stored } = scene;
    const innerId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } });
    const ownId = seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31 } });
    seed.grant(boardId, eve.userId, 9);
    const { permissionId, before } = await letEveEdit(scene);
    expect(await eve.send(move(innerId, onCanvas(ownId)))).toEqual({ status: 200 });
    seed.grant(innerId, bob.userId, 15);
    const innerLink = await as(scene, ann, innerId).publish();
    const ending = { type: 'ELEMENT_SET_TYPE', id: innerId, elementType: 'COLUMN' };
    expect((await eve.send(ending)).status).toBe(403);
    const innerAcl = stored(innerId)?.acl;

    const places = [
      [boardId, permissionId],
      [innerId, innerLink.id],
    ];
    for (const [id, link] of places) {
      const attempts = [
        ['DELETE', 'publish'],
        ['POST', 'publish', { commentsEnabled: false }],
        ['POST', 'publish/reset', { permissionId: link }],
        ['PUT', 'publish/password', { permissionId: link, password: 'mine' }],
        ['DELETE', 'publish/password', { permissionId: link }],
        ['DELETE', 'public-edit'],
        ['POST', 'public-edit'],
        ['DELETE', `editors/${bob.userId}`],
        ['PUT', `editors/${eve.userId}`],
        ['PUT', 'owner', { userId: eve.userId }],
        ['GET', 'views'],
      ] as const;
      for (const [method, route, body] of attempts) {
        const answer = await scene.request(`elements/${id}/${route}`, { token: eve.token, method, body });
        expect(answer.status, `${method} ${route}`).toBe(403);
      }
    }
    expect(stored(boardId)).toEqual(before);
    expect(stored(innerId)?.acl).toEqual(innerAcl);
    expect(JSON.stringify(await as(scene, eve, innerId).get('editors'))).not.toContain(bob.email);
    expect((await as(scene, eve).get<BoardPermissionsResponse>('permissions')).permissions).toMatchObject([
      { id: permissionId },
    ]);
  });

  it('learns no names by taking a shared board away or bringing one of her own, nor hides that from its host', async ({
    scene,
  }) => {
    const { ann, bob, eve, boardId, seed, stored } = scene;
    const innerId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
    const ownId = seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31 } });
    await letEveEdit(scene);
    expect(await eve.send(move(innerId, onCanvas(eve.homeId)))).toMatchObject({ leftOutIds: [innerId] });
    await eve.send(move(ownId, onCanvas(boardId)));
    expect(Object.keys((await as(scene, eve, ownId).get<EditorsResponse>('editors')).users)).toEqual([eve.userId]);

    for (const person of [eve, ann]) {
      await eve.send(move(ownId, onCanvas(boardId)));
      await as(scene, person, ownId).call('DELETE', `editors/${ann.userId}`);
      expect(stored(ownId)).toMatchObject({ location: { parentId: eve.homeId } });
      expect(stored(ownId)?.acl).not.toHaveProperty(bob.userId);
      seed.grant(ownId, ann.userId, 1);
    }
  });

  it('learns no address of whose board lies on her own by putting another one there', async ({ scene }) => {
    const { ann, eve, seed } = scene;
    verify(scene, ann, eve);
    const annsId = seed.add('BOARD', eve.homeId, { acl: { [ann.userId]: 31 } });
    const ownId = seed.add('BOARD', annsId, { acl: { [eve.userId]: 31 } });
    const { users } = await as(scene, eve, ownId).get<EditorsResponse>('editors');
    expect([users[ann.userId], users[eve.userId]]).toMatchObject([{ name: {} }, { email: eve.email }]);
    expect(JSON.stringify(users)).not.toContain(ann.email);
  });

  it('deletes nothing for good that others have made, and no board into which they have let people', async ({
    scene,
  }) => {
    const { ann, bob, eve, boardId, noteId, seed, stored } = scene;
    await ann.send(update(noteId, { textContent: 'Oak' }));
    const innerId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
    await letEveEdit(scene);
    const ids = [innerId, noteId];
    for (const id of ids) await eve.send({ ...remove(id), knownWork: getWork(stored(id)) });
    await scene.request('users/me/trash', { token: eve.token, method: 'DELETE' });
    const inTrashOfAnn = { section: 'TRASH', position: { addedBy: ann.userId } };
    expect(ids.map((id) => stored(id)?.location)).toMatchObject([inTrashOfAnn, inTrashOfAnn]);
  });

  it('takes back and repeats her own steps like anybody else', async ({ scene }) => {
    const { ann, eve, boardId, noteId, newId, stored } = scene;
    await ann.send(update(noteId, { textContent: 'Oak' }));
    const [copyId, emptyId] = [newId(), newId()];
    await ann.send(create(emptyId, boardId));
    await letEveEdit(scene);
    const removeAgain = (id: string) => undo({ ...remove(id), isUndoOrRedo: true, knownWork: [] });

    await eve.send({ ...create(copyId, boardId, 'CLONE', { linkTo: noteId }), ...step });
    expect(await eve.send(removeAgain(copyId))).toEqual({ status: 200 });
    expect(stored(copyId)?.location?.section).toBe('DELETED');

    await eve.send({ ...remove(emptyId), ...step, knownWork: [] });
    for (const [action, section] of [
      [undo({ ...create(emptyId, boardId), isReturn: true }), 'CANVAS'],
      [removeAgain(emptyId), 'TRASH'],
    ] as const) {
      expect(await eve.send(action)).toEqual({ status: 200 });
      expect(stored(emptyId)?.location?.section).toBe(section);
    }
  });

  it('has others mailed the link, which opens the board in spite of its password, and names nobody on it', async ({
    scene,
  }) => {
    const { bob, eve, boardId, stored, origin } = scene;
    const { permissionId, before } = await letEveEdit(scene, 'sesame');
    const addNewUserEmails = ['new@example.com', bob.email];
    expect(await as(scene, eve).call('POST', 'share', { addNewUserEmails, permissions: 1 })).toMatchObject({
      status: 200,
      body: {},
    });

    expect(stored(boardId)).toEqual(before);
    const { pathname, searchParams } = await getMailedLink(origin, 'new@example.com');
    expect([pathname, searchParams.get('p')]).toEqual([`/${boardId}`, permissionId]);
    expect(await as(scene, GUEST).open(`tokens=${searchParams.get('tokens')}`)).toBe('OPEN');
    expect(await as(scene, await scene.signUp({ email: 'new@example.com' })).open()).toBe('BOARD_ACCESS_DENIED');

    await as(scene, scene.ann).call('PUT', 'publish/password', { permissionId, password: 'barley' });
    expect(await as(scene, GUEST).open(`tokens=${searchParams.get('tokens')}`)).toBe('BOARD_PASSWORD_PROTECTED');
  });

  it('leaves the settings of its link alone, also by deleting a board and taking that back', async ({ scene }) => {
    const { ann, bob, eve, boardId, stored, seed } = scene;
    const settings = { publishedMediaDownloadDisabled: true, showWelcomeMessage: true, welcomeMessage: 'Hello' };
    const others = { publishedMediaDownloadDisabled: false, welcomeMessage: 'Pay here', embedGenerated: true };
    const innerId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } });
    await letEveEdit(scene);
    for (const id of [boardId, innerId]) {
      seed.change(id, { content: settings });
      expect(await eve.send(update(id, { ...others, title: 'Plan' }))).toEqual({ status: 200 });
      expect(stored(id)?.content).toMatchObject({ ...settings, title: 'Plan' });
      expect(stored(id)?.content).not.toHaveProperty('embedGenerated');
    }
    for (const elementType of ['COLUMN', 'BOARD'])
      await eve.send({ type: 'ELEMENT_SET_TYPE', id: innerId, elementType, changes: others });
    for (const placeId of [boardId, eve.homeId]) {
      await eve.send(move(innerId, onCanvas(placeId)));
      await eve.send({ ...remove(innerId), knownWork: getWork(stored(innerId)) });
      expect(stored(innerId)?.location?.section).toBe('DELETED');
      await eve.send(create(innerId, placeId, 'BOARD', others));
      expect(stored(innerId)).toMatchObject({ elementType: 'BOARD', location: onCanvas(placeId), content: settings });
    }

    const madeId = scene.newId();
    await bob.send(create(madeId, boardId, 'BOARD', settings));
    expect(stored(madeId)?.content).toEqual(settings);
  });

  it('puts nothing of her own under the address of a board that she has deleted', async ({ scene }) => {
    const { ann, eve, boardId, stored, seed } = scene;
    const innerId = seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } });
    await letEveEdit(scene);
    await eve.send({ ...remove(innerId), knownWork: getWork(stored(innerId)) });
    seed.publish(innerId);
    const acl = stored(innerId)?.acl;

    const ownId = seed.add('BOARD', eve.homeId);
    const descendants = [{ originalElementId: seed.add('BOARD', ownId), newElementId: innerId }];
    const place = { newElementId: scene.newId(), newElementLocation: onCanvas(eve.homeId) };
    const copy = { originalElementId: ownId, ...place, descendants };
    for (const action of [create(innerId, boardId), { type: 'ELEMENT_DUPLICATE_CONTENTS', elements: [copy] }])
      expect((await eve.send(action)).status).toBe(403);
    expect(await eve.send(create(innerId, boardId, 'BOARD'))).toEqual({ status: 200 });
    expect(stored(innerId)).toMatchObject({ elementType: 'BOARD', location: { section: 'CANVAS' }, acl });
  });

  it('gets no say about a board by taking it to one that is handed over, nor has anybody else do so', async ({
    scene,
  }) => {
    const { ann, bob, eve, boardId, seed, stored } = scene;
    const { permissionId } = await letEveEdit(scene);
    const ofAnn = { acl: { [ann.userId]: 31 } };
    const columnId = seed.add('COLUMN', boardId);
    const [innerId, inColumnId] = [seed.add('BOARD', boardId, ofAnn), seed.add('BOARD', columnId, ofAnn)];
    const [givenId, ownId] = [0, 1].map(() => seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31 } }));
    const handOver = async (id: string) => {
      await as(scene, eve, id).call('POST', 'share', { addNewUserEmails: [ann.email] });
      return (await as(scene, eve, id).call('PUT', 'owner', { userId: ann.userId })).status;
    };
    const listDecidedOn = async (...ids: string[]) => {
      const answers = await Promise.all(ids.map((id) => scene.request(`elements/${id}/views`, eve)));
      return ids.filter((_id, at) => answers[at]?.status === 200);
    };
    expect(await handOver(givenId)).toBe(200);
    const { id: linkToGiven } = await as(scene, eve, givenId).publish('public-edit');

    // Bob comes to both boards by their links.
    seed.grant(boardId, bob.userId, 0);
    await as(scene, bob).open(await followLink(scene, permissionId));
    await as(scene, bob, givenId).open(await followLink(scene, linkToGiven));

    const location = onCanvas(givenId);
    for (const [sender, action] of [
      [eve, move(innerId, location)],
      [eve, move(columnId, location)],
      [eve, { type: 'ELEMENT_MOVE_AND_UPDATE', id: innerId, location, changes: {} }],
      [bob, move(innerId, location)],
    ] as const) {
      expect(await sender.send(action)).toMatchObject({ status: 200 });
      expect(await listDecidedOn(givenId, innerId, inColumnId)).toEqual([givenId]);
    }

    await eve.send(move(innerId, onCanvas(ownId)));
    await eve.send(move(ownId, location));
    expect(stored(innerId)?.location?.parentId).toBe(ownId);
    expect(await handOver(ownId)).toBe(403);
    expect(await listDecidedOn(innerId, ownId)).toEqual([ownId]);
  });

  it('brings back the boards that she has taken away, like any editor, but not to where they would get new ones', async ({
    scene,
  }) => {
    const { ann, bob, eve, boardId, seed, stored } = scene;
    await letEveEdit(scene);
    const columnId = seed.add('COLUMN', boardId);
    const innerId = seed.add('BOARD', columnId, { acl: { [ann.userId]: 31 } });
    const back = onCanvas(boardId);
    for (const person of [bob, eve])
      for (const id of [innerId, columnId])
        for (const bringBack of [move(id, back), undo(move(id, back))]) {
          await person.send({ ...move(id, onCanvas(person.homeId)), ...step });
          expect(stored(id)?.location?.parentId).toBe(person.homeId);
          expect(await person.send(bringBack)).toEqual({ status: 200 });
          expect(stored(id)?.location?.parentId).toBe(boardId);
        }

    const trayId = seed.add('COLUMN', eve.homeId);
    for (const [id, placeId] of [
      [innerId, eve.homeId],
      [innerId, trayId],
      [trayId, boardId],
    ])
      expect(await eve.send(move(id, onCanvas(placeId)))).toEqual({ status: 200 });

    const folderId = seed.add('BOARD', ann.homeId, { acl: { [ann.userId]: 31 } });
    await eve.send(move(innerId, onCanvas(eve.homeId)));
    await ann.send(move(boardId, onCanvas(folderId)));
    expect(await eve.send(move(innerId, back))).toEqual({ status: 200 });

    const givenId = seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31 } });
    const vehicleId = seed.add('BOARD', givenId, { acl: { [eve.userId]: 31 } });
    for (const placeId of [givenId, eve.homeId]) await eve.send(move(innerId, onCanvas(placeId)));
    await as(scene, eve, givenId).call('POST', 'share', { addNewUserEmails: [ann.email] });
    await as(scene, eve, givenId).call('PUT', 'owner', { userId: ann.userId });
    expect(stored(givenId)?.acl?.[ann.userId]).toBe(31);
    expect(await eve.send(move(innerId, onCanvas(givenId)))).toMatchObject({ leftOutIds: [innerId] });
    for (const [id, placeId] of [
      [vehicleId, eve.homeId],
      [innerId, vehicleId],
    ])
      expect(await eve.send(move(id, onCanvas(placeId)))).toEqual({ status: 200 });
    expect(await eve.send(move(vehicleId, onCanvas(givenId)))).toMatchObject({ leftOutIds: [vehicleId] });
  });

  it('gets no say by an undo of what she has deleted, where its place has been handed over or moved', async ({
    scene,
  }) => {
    const { ann, eve, boardId, seed, stored } = scene;
    await letEveEdit(scene);
    const ofAnn = { acl: { [ann.userId]: 31 } };
    const [givenId, ownId] = [0, 1].map(() => seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31 } }));
    const columnId = seed.add('COLUMN', boardId);
    const [innerId, inColumnId] = [seed.add('BOARD', boardId, ofAnn), seed.add('BOARD', columnId, ofAnn)];
    const handOver = async (id: string) => {
      await as(scene, eve, id).call('POST', 'share', { addNewUserEmails: [ann.email] });
      return (await as(scene, eve, id).call('PUT', 'owner', { userId: ann.userId })).status;
    };

    await eve.send(move(innerId, onCanvas(ownId)));
    await eve.send({ ...remove(innerId), knownWork: getWork(stored(innerId)) });
    expect(stored(innerId)?.location?.section).toBe('DELETED');
    expect([await handOver(ownId), await handOver(givenId)]).toEqual([403, 200]);

    await eve.send({ ...remove(inColumnId), knownWork: getWork(stored(inColumnId)) });
    expect(stored(inColumnId)?.location?.section).toBe('DELETED');
    expect(await eve.send(move(columnId, onCanvas(givenId)))).toMatchObject({ leftOutIds: [columnId] });

    // That does not bind its owner, and what she has deleted herself holds nobody up.
    for (const placeId of [givenId, boardId])
      expect(await ann.send(move(columnId, onCanvas(placeId)))).toEqual({ status: 200 });
    await eve.send(create(inColumnId, columnId, 'BOARD'));
    await ann.send({ ...remove(inColumnId), knownWork: getWork(stored(inColumnId)) });
    expect(await eve.send(move(columnId, onCanvas(givenId)))).toEqual({ status: 200 });
  });
});
