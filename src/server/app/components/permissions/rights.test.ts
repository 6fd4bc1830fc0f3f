import { afterEach, describe, expect, vi } from 'vitest';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import {
  create,
  inTrash,
  it,
  move,
  onCanvas,
  remove,
  type Scene,
  step,
  undo,
  update,
} from '#server/testing/sharedBoard.ts';

afterEach(() => void vi.useRealTimers());

const SECRET = 'marmalade';
const SECRET_TEXT = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: SECRET }] }] };

type Caller = { token?: string; homeId?: string; tokens?: string };

/** A note, a board and a comment that all hold the secret word. */
async function addSecrets({ seed, newId, ann, boardId }: Scene) {
  const noteId = seed.add('CARD', boardId, { content: { textContent: SECRET_TEXT } });
  const innerId = seed.add('BOARD', boardId, { content: { title: SECRET } });
  const innerNoteId = seed.add('CARD', innerId, { content: { textContent: SECRET_TEXT } });
  const threadId = seed.add('COMMENT_THREAD', innerId);
  const commentId = `cm_${newId()}`;
  await ann.send({ type: 'COMMENTS_ADD', _id: commentId, threadId, text: SECRET_TEXT });
  return { noteId, innerId, innerNoteId, threadId, commentId };
}

type Secrets = Awaited<ReturnType<typeof addSecrets>>;

/** The ways by which the caller gets to see the secret word. */
async function findLeaks(scene: Scene, { token, homeId, tokens = '' }: Caller, secrets: Secrets) {
  const { noteId, innerId, innerNoteId, threadId, commentId } = secrets;
  const leaks: string[] = [];

  for (const originalElementId of homeId ? [noteId, innerId, threadId] : []) {
    const copy = { originalElementId, newElementId: scene.newId(), newElementLocation: onCanvas(homeId ?? '') };
    const { status } = await scene.request('elements/duplicate', { token, body: { elements: [copy], tokens } });
    if (status === 200) leaks.push(`a copy of ${originalElementId}`);
  }
  const exported = await fetch(`${scene.origin}/media/export/${noteId}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
    body: JSON.stringify({ format: 'linear', fileType: ExportMimeType.MARKDOWN, tokens }),
  });
  if (exported.ok) leaks.push('an export');

  for (const route of [
    `elements?loadAncestors=true&ids=${[noteId, innerId, innerNoteId, threadId]}`,
    `elements/boards?loadNextBoards=true&ids=${[scene.boardId, innerId, innerNoteId]}`,
    `elements/boards?loadNextBoards=true&afterTimestamp=0&ids=${scene.boardId}`,
    `elements/${noteId}/clones?`,
    `comments?ids=${commentId}`,
    `elements/search?query=${SECRET}`,
    `elements/boards/search?query=${SECRET}`,
    'users/me/trash?other-users=true',
    'users/me/app-init?',
    'users/me/history?',
  ]) {
    const { body } = await scene.request<{ total?: number }>(`${route}&tokens=${tokens}`, { token });
    if (body.total || JSON.stringify(body).includes(SECRET)) leaks.push(route);
  }
  return leaks;
}

const followLink = async ({ request }: Scene, id: string) =>
  (await request<{ token: string }>(`permissions/token/${id}`)).body.token;

const removeBob = ({ request, boardId, ann, bob }: Scene) =>
  request(`elements/${boardId}/editors/${bob.userId}`, { token: ann.token, method: 'DELETE' });

describe('reading', () => {
  it('shows nothing to a guest, a stranger, a removed editor or the holder of a locked link', async ({ scene }) => {
    const secrets = await addSecrets(scene);
    const tokens = await followLink(scene, scene.seed.publish(scene.boardId, { passwordHash: 'hash' }).id);
    await scene.bob.send({ type: 'USER_NAVIGATE', newBoardId: secrets.innerId, persist: true });
    await removeBob(scene);

    for (const caller of [{}, { tokens }, scene.eve, scene.bob])
      expect(await findLeaks(scene, caller, secrets)).toEqual([]);
    expect(await findLeaks(scene, scene.ann, secrets)).toHaveLength(12);
  });

  it('keeps the trash from readers and commenters, but for what a commenter could restore', async ({ scene }) => {
    const { ann, bob, eve, seed, boardId, newId } = scene;
    const secrets = await addSecrets(scene);
    const tokens = await followLink(scene, seed.publish(boardId).id);
    seed.grant(boardId, eve.userId, 9);
    for (const id of [secrets.noteId, secrets.innerId]) await ann.send(move(id, inTrash(boardId)));
    await ann.send(update(secrets.noteId, { caption: SECRET }));

    expect(JSON.stringify(await eve.take())).not.toContain('caption');
    for (const caller of [{ tokens }, eve]) expect(await findLeaks(scene, caller, secrets)).toEqual([]);
    expect(await findLeaks(scene, bob, secrets)).toContain('users/me/trash?other-users=true');

    const threadId = newId();
    await eve.send(create(threadId, boardId, 'COMMENT_THREAD'));
    await eve.send(move(threadId, inTrash(boardId)));
    expect((await scene.request('users/me/trash', eve)).body).toMatchObject({ ids: [threadId] });
  });

  it('does not give an address away to whoever knows only the id', async ({ scene }) => {
    const { ann, eve, seed, stores, request } = scene;
    stores.users.update(eve.userId, { isEmailVerified: true });
    const ownId = seed.add('BOARD', eve.homeId, { acl: { [eve.userId]: 31 } });
    await request(`elements/${ownId}/share`, { token: eve.token, body: { addUserIds: [ann.userId] } });

    expect(JSON.stringify((await request(`users?ids=${ann.userId}`, eve)).body)).not.toContain(ann.email);
  });

  it('does not tell strangers where an anonymous viewer is', async ({ scene }) => {
    const { ann, eve, seed, stores, boardId, request } = scene;
    stores.users.update(eve.userId, { settings: { enableAnonymousViewing: true } });
    const tokens = [await followLink(scene, seed.publish(boardId).id)];
    await eve.send({ type: 'USER_NAVIGATE', newBoardId: boardId, tokens });

    const { body } = await request(`users?ids=${eve.userId}`, ann);
    expect(body).toMatchObject({ users: { [eve.userId]: { currentBoardId: null } } });
  });
});

describe('changing', () => {
  it('does not let a commenter bring cards in inside a drawing', async ({ scene }) => {
    const { eve, newId, stored, removeWhole } = scene;
    const [columnId, cardId] = [newId(), newId()];
    await eve.send(create(columnId, eve.homeId, 'COLUMN'));
    await eve.send(create(cardId, columnId));
    expect((await eve.send({ type: 'ELEMENT_SET_TYPE', id: columnId, elementType: 'ANNOTATION' })).status).toBe(400);

    const remake = [removeWhole(columnId), create(columnId, eve.homeId, 'ANNOTATION')];
    for (const action of [...remake, ...remake]) await eve.send(action);
    expect(stored(cardId)?.location?.section).toBe('DELETED');
  });
});

it('has nobody react for others, or take that back', async ({ scene }) => {
  const { ann, bob, boardId, noteId, seed, stored } = scene;
  const reactions = [{ userId: ann.userId, emojiCode: '1F44D', timestamp: 1 }];
  seed.change(noteId, { content: { reactions } });
  const deletion = { ...remove(noteId), knownWork: getWork(stored(noteId)) };
  for (const action of [deletion, create(noteId, boardId, 'CARD', { reactions: [] })])
    expect(await bob.send(action)).toEqual({ status: 200 });
  await bob.send(update(noteId, { reactions: null }));
  await bob.send({ type: 'ELEMENT_SET_TYPE', id: noteId, elementType: 'COLUMN', changes: { reactions: [] } });
  expect(stored(noteId)).toMatchObject({ elementType: 'COLUMN', content: { reactions } });
});

it('leaves what was thrown away on a board to the same people when that becomes a column', async ({ scene }) => {
  const { ann, seed, boardId, stored } = scene;
  const innerId = seed.add('BOARD', boardId);
  const goneId = seed.add('CARD', innerId);
  await ann.send(move(goneId, inTrash(innerId)));
  await ann.send({ type: 'ELEMENT_SET_TYPE', id: innerId, elementType: 'COLUMN' });
  expect(stored(goneId)?.location).toMatchObject({ ...inTrash(boardId), position: { addedBy: ann.userId } });
});

it('opens no trash to who deletes the board around it', async ({ scene }) => {
  const { ann, eve, seed, boardId, newId, stored } = scene;
  const tokens = [await followLink(scene, seed.publish(boardId, { value: 15 }).id)];
  const [innerId, folderId] = [0, 1].map(() => seed.add('BOARD', boardId, { acl: { [ann.userId]: 31 } }));
  const [goneId, inFolderId] = [innerId, folderId].map((id) => seed.add('CARD', id));
  for (const id of [goneId, folderId]) await ann.send(move(id, inTrash(innerId)));

  await eve.send({ ...move(innerId, onCanvas(eve.homeId)), tokens });
  await eve.send(move(innerId, inTrash(eve.homeId)));
  await scene.request('users/me/trash', { token: eve.token, method: 'DELETE' });
  for (const id of [goneId, inFolderId]) {
    expect(stored(id)?.location?.section).toBe('DELETED');
    expect((await eve.send(create(newId(), eve.homeId, 'CLONE', { linkTo: id }))).status).toBe(403);
  }
});

it('takes no board along to the place of somebody who may not edit it', async ({ scene }) => {
  const { ann, bob, boardId, seed } = scene;
  const columnId = seed.add('COLUMN', boardId);
  const innerId = seed.add('BOARD', columnId, { acl: { [ann.userId]: 31 } });
  for (const right of [-1, 9]) {
    seed.grant(innerId, bob.userId, right);
    expect(await bob.send(move(columnId, onCanvas(bob.homeId)))).toEqual({ status: 200, leftOutIds: [columnId] });
  }
  seed.grant(innerId, bob.userId, 15);
  // Nobody else sees what lies in that board's trash, either.
  seed.add('BOARD', innerId, { location: inTrash(innerId) });
  expect(await bob.send(move(columnId, onCanvas(bob.homeId)))).toEqual({ status: 200 });
});

describe('clones of those who lose a board', () => {
  const editThrough = (cloneId: string, id: string) =>
    update(id, { textContent: 'mine' }, { isCloneUpdate: true, cloneId });

  it('become plain copies for a removed editor, also by an undo, and stay for everybody else', async ({ scene }) => {
    const { ann, bob, eve, seed, noteId, newId, stored } = scene;
    const [cloneId, deletedId, forEveId] = [newId(), newId(), newId()];
    const clone = (id: string, boardId: string) => create(id, boardId, 'CLONE', { linkTo: noteId });
    await ann.send(clone(forEveId, seed.add('BOARD', eve.homeId, { acl: { [ann.userId]: 15 } })));
    for (const action of [clone(cloneId, bob.homeId), clone(deletedId, bob.homeId), remove(deletedId)])
      await bob.send(action);
    await removeBob(scene);

    expect((await bob.send(editThrough(cloneId, noteId))).status).toBe(403);
    expect((await bob.send(clone(deletedId, bob.homeId))).status).toBe(403);
    expect(stored(cloneId)).toMatchObject({ elementType: 'CARD', content: { textContent: 'shared' } });
    expect((await eve.send(editThrough(forEveId, noteId))).status).toBe(200);
  });

  it('become plain copies when the original is moved out of their people’s reach, not when it is trashed', async ({
    scene,
  }) => {
    const { ann, bob, boardId, noteId, newId, stored } = scene;
    const [bobsId, annsId] = [newId(), newId()];
    await bob.send(create(bobsId, bob.homeId, 'CLONE', { linkTo: noteId }));
    await ann.send(create(annsId, boardId, 'CLONE', { linkTo: noteId }));

    await ann.send(move(noteId, inTrash(boardId)));
    expect(stored(bobsId)?.elementType).toBe('CLONE');
    await ann.send(move(noteId, onCanvas(ann.homeId)));

    expect(stored(bobsId)).toMatchObject({ elementType: 'CARD', content: { textContent: 'shared' } });
    expect((await bob.send(editThrough(bobsId, noteId))).status).toBe(403);
    expect((await bob.send(editThrough(annsId, noteId))).status).toBe(200);
  });

  it('become plain copies for a removed editor who made them of another’s note, or carried them off', async ({
    scene,
  }) => {
    const { ann, bob, eve, seed, boardId, noteId, newId } = scene;
    const evesBoardId = seed.add('BOARD', eve.homeId, { acl: { [ann.userId]: 15, [bob.userId]: 15 } });
    const [madeId, carriedId] = [newId(), newId()];
    await ann.send(create(madeId, evesBoardId));
    await ann.send(create(carriedId, boardId, 'CLONE', { linkTo: noteId }));
    await bob.send({ type: 'ELEMENT_CONVERT_TO_CLONE', id: madeId, originalElementId: noteId });
    await bob.send(move(carriedId, onCanvas(evesBoardId)));
    for (const id of [madeId, carriedId]) expect((await bob.send(editThrough(id, noteId))).status).toBe(200);

    await removeBob(scene);

    for (const id of [madeId, carriedId]) expect((await bob.send(editThrough(id, noteId))).status).toBe(403);
  });

  it('are carried off as plain copies by whoever may not change the original, until an undo', async ({ scene }) => {
    const { ann, eve, seed, boardId, newId, stored } = scene;
    const secretId = seed.add('CARD', ann.homeId, { content: { textContent: 'secret' } });
    const [cloneId, innerId] = [newId(), seed.add('BOARD', boardId)];
    await ann.send(create(cloneId, boardId, 'CLONE', { linkTo: secretId }));
    seed.grant(boardId, eve.userId, 15);

    await eve.send(move(cloneId, onCanvas(innerId)));
    expect(stored(cloneId)?.elementType).toBe('CLONE');
    const former = stored(cloneId)?.location ?? {};
    await eve.send({ ...move(cloneId, onCanvas(eve.homeId)), ...step });
    expect(stored(cloneId)).toMatchObject({ elementType: 'CARD', content: { textContent: 'secret' } });
    expect(stored(secretId)?.content?.hasClones).toBe(false);
    await eve.send(undo(move(cloneId, former)));
    expect(stored(cloneId)?.elementType).toBe('CLONE');
  });

  it('stay in step for who has made them by a link for editing, wherever they take them', async ({ scene }) => {
    const { eve, seed, boardId, noteId, newId, stored } = scene;
    const tokens = [await followLink(scene, seed.publish(boardId, { value: 15 }).id)];
    const cloneId = newId();
    await eve.send({ type: 'USER_NAVIGATE', newBoardId: boardId, persist: true, tokens });
    await eve.send({ ...create(cloneId, eve.homeId, 'CLONE', { linkTo: noteId }), tokens });
    await eve.send(move(cloneId, onCanvas(seed.add('BOARD', eve.homeId))));
    expect(stored(cloneId)?.elementType).toBe('CLONE');
  });

  it('are no way to the original for who edits by a link once they are thrown away', async ({ scene }) => {
    const { ann, eve, seed, boardId, secretId, newId } = scene;
    const tokens = [await followLink(scene, seed.publish(boardId, { value: 15 }).id)];
    const cloneId = newId();
    await ann.send(create(cloneId, boardId, 'CLONE', { linkTo: secretId }));
    for (const status of [200, 403]) {
      expect((await eve.send({ ...editThrough(cloneId, secretId), tokens })).status).toBe(status);
      await ann.send(move(cloneId, inTrash(boardId)));
    }
  });

  it('take no right to the original along into the trash from who holds it anyway', async ({ scene }) => {
    const { ann, eve, seed, boardId, noteId, newId } = scene;
    const tokens = [await followLink(scene, seed.publish(boardId, { value: 15 }).id)];
    const cloneId = newId();
    await ann.send(create(cloneId, boardId, 'CLONE', { linkTo: noteId }));
    await ann.send(move(cloneId, inTrash(boardId)));
    expect((await eve.send({ ...editThrough(cloneId, noteId), tokens })).status).toBe(200);
  });

  it('lead to no original through an element that becomes one itself', async ({ scene }) => {
    const { bob, noteId, newId, stored } = scene;
    const [middleId, endId] = [newId(), newId()];
    await bob.send(create(middleId, bob.homeId));
    await bob.send(create(endId, bob.homeId, 'CLONE', { linkTo: middleId }));
    const conversion = { type: 'ELEMENT_CONVERT_TO_CLONE', id: middleId, originalElementId: noteId };
    expect(await bob.send(conversion)).toEqual({ status: 200, leftOutIds: [middleId] });
    expect(stored(middleId)?.elementType).toBe('CARD');
  });

  it.for([
    ['stay on a colleague’s board', [], 'CLONE'],
    ['become plain copies where others would read the original by them', ['eve'], 'CARD'],
  ] as const)('of a removed editor %s', async ([, readers, elementType], { scene }) => {
    const { ann, bob, seed, noteId, newId, stored } = scene;
    const id = newId();
    const boardId = seed.add('BOARD', ann.homeId, { acl: { [ann.userId]: 31, [bob.userId]: 15 } });
    await bob.send(create(id, boardId, 'CLONE', { linkTo: noteId }));
    const others = Object.fromEntries(readers.map((name) => [scene[name].userId, 1]));
    seed.change(boardId, { acl: { [ann.userId]: 31, ...others } });
    await removeBob(scene);
    expect(stored(id)?.elementType).toBe(elementType);
  });

  it('become one copy and others of that one, however many one person has made of a long note', async ({ scene }) => {
    const { ann, bob, homeId, noteId, seed, stored } = scene;
    await ann.send(update(noteId, { textContent: 'Oak and elm. '.repeat(60_000) }));
    const meta = { creator: bob.userId };
    const ids = Array.from({ length: 300 }, () => seed.add('CLONE', bob.homeId, { content: { linkTo: noteId }, meta }));
    expect(await ann.send(move(noteId, onCanvas(homeId)))).toEqual({ status: 200 });
    const types = ids.map((id) => stored(id)?.elementType);
    expect(types.filter((type) => type !== 'CLONE')).toEqual(['CARD']);
    const [wholeId] = ids.filter((id) => stored(id)?.elementType === 'CARD');
    expect(ids.every((id) => id === wholeId || stored(id)?.content?.linkTo === wholeId)).toBe(true);
  });

  it('stay when they are moved together with their original', async ({ scene }) => {
    const { ann, bob, boardId, noteId, newId, stored } = scene;
    const cloneId = newId();
    await ann.send(create(cloneId, boardId, 'CLONE', { linkTo: noteId }));

    const moves = [noteId, cloneId].map((id) => ({ id, location: onCanvas(bob.homeId) }));
    await bob.send({ type: 'ELEMENT_MOVE_MULTI', moves });

    expect(stored(cloneId)).toMatchObject({ elementType: 'CLONE', location: { parentId: bob.homeId } });
  });

  it.for([
    ['POST', 'publish', 200],
    ['DELETE', 'publish', 403],
    ['DELETE', 'public-edit', 403],
    ['POST', 'publish/reset', 403],
    ['PUT', 'publish/password', 403],
  ] as const)(
    'after %s %s, an edit through a link visitor’s clone gets %i',
    async ([method, route, status], { scene }) => {
      const { ann, eve, boardId, noteId, request, stores } = scene;
      await request(`elements/${boardId}/public-edit`, { token: ann.token, method: 'POST' });
      const permissionId = stores.permissions.getActiveOnBoard(boardId)?.id ?? '';
      const cloneId = scene.newId();
      await eve.send({
        ...create(cloneId, eve.homeId, 'CLONE', { linkTo: noteId }),
        tokens: [await followLink(scene, permissionId)],
      });
      await request(`elements/${boardId}/${route}`, {
        token: ann.token,
        method,
        body: { permissionId, password: 'long enough' },
      });

      expect((await eve.send(editThrough(cloneId, noteId))).status).toBe(status);
    },
  );
});

it.for([
  ['VERIFICATION', 7],
  ['INVITATION', 30],
] as const)('a code for %s lasts %i days', ([kind, days], { scene: { stores, ann } }) => {
  const code = stores.codes.issue(kind, ann.userId, ann.email);
  vi.setSystemTime(Date.now() + (days - 1) * DAY);
  expect(stores.codes.find(kind, code)).toBeDefined();
  vi.setSystemTime(Date.now() + DAY);
  expect(stores.codes.find(kind, code)).toBeUndefined();
});
