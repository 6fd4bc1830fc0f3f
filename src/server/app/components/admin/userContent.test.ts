/*
 * Tests the admin features for user content through HTTP requests to a running server: search,
 * orphans, deletion, the canvas fix, export, the digest and experiments. The scene provides Ann,
 * Bob and Eve with their boards. Elements are seeded straight into the stores or changed by a
 * user's own actions, then Eve acts as staff, and the answers, the stored elements and the
 * messages to open windows are checked.
 */
import { unzipSync } from 'fflate';
import { expect, vi } from 'vitest';
import type { DigestAnswer, OrphanedContentResult, UserContentSearchResult } from '#common/api/adminApi.ts';
import { ExportMimeType } from '#common/export/exportConstants.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { inTrash, it, move, onCanvas, type Scene, update } from '#server/testing/sharedBoard.ts';
import { createMailer } from '../mail/mailer.ts';

/** Eve, who has no right on Ann's boards, becomes staff. */
function asStaff<Body>({ stores, request, eve }: Scene, method: string, route: string, body?: unknown) {
  // Eve becomes staff with the first such request in a test and stays so, so anything that needs
  // her without the role has to come before it.
  stores.users.update(eve.userId, { role: 'STAFF' });
  return request<Body>(`admin/${route}`, { token: eve.token, method, body });
}

it("searches one kind of text in the user's content only, and logs the reason", async ({ scene }) => {
  const { seed, ann, bob, boardId, homeId } = scene;
  // Only this card should be found. The column has the word in its title, which is another kind of
  // text, and the third element belongs to Bob. The capital letter and the words around it show
  // that case and position do not matter.
  const noteId = seed.add('CARD', boardId, { content: { textContent: 'A Pear tree' } });
  seed.add('COLUMN', boardId, { content: { title: 'pear' } });
  seed.add('CARD', bob.homeId, { content: { textContent: 'pear' } });

  const route = `users/${ann.userId}/search-content?query=pear&contentType=text-content`;
  // Without a reason the request fails. The log below holds a single entry, so the failed attempt
  // left none.
  expect((await asStaff(scene, 'GET', route)).status).toBe(400);
  const { body } = await asStaff<UserContentSearchResult>(scene, 'GET', `${route}&reason=asked`);
  expect(body).toMatchObject({ searchResults: [noteId], ancestorIdsMap: { [noteId]: [boardId, homeId] } });
  expect((await asStaff(scene, 'GET', 'access-log')).body).toMatchObject({
    entries: [{ targetId: ann.userId, reason: 'asked' }],
  });
});

it('groups orphans by their lost parent, and recovers or erases a group once', async ({ scene }) => {
  const { seed, ann, bob, boardId, noteId, homeId, stored } = scene;
  // No element has the id 'lost', so the column is an orphan, and its creator counts as its owner.
  // The card inside it still has a parent and is listed only as part of the column's group.
  const columnId = seed.add('COLUMN', 'lost', { meta: { creator: ann.userId } });
  const innerId = seed.add('CARD', columnId);
  const bobsId = seed.add('CARD', 'lost', { meta: { creator: bob.userId } });
  await ann.send(update(noteId, { title: 'pear' }));
  // Only the board is marked as deleted here, so the note on it is left behind as an orphan of a
  // second group.
  seed.move(boardId, homeId, 'DELETED');
  const route = `users/${ann.userId}/orphaned-content`;

  const { groups } = (await asStaff<OrphanedContentResult>(scene, 'GET', `${route}?reason=asked`)).body;
  expect(Object.fromEntries(groups.map(({ id, childrenIds }) => [id, childrenIds]))).toEqual({
    lost: [columnId, innerId],
    [boardId]: [noteId],
  });

  await asStaff(scene, 'POST', `${route}/lost/recover`);
  // The inner card comes home with its column without being restored itself, and Bob's orphan
  // stays, although it shares the lost parent.
  expect([scene.stores.elements.getRow(innerId)?.boardId, stored(bobsId)?.location?.parentId]).toEqual([
    homeId,
    'lost',
  ]);
  // The group is empty after the recovery, so it can no longer be found.
  expect((await asStaff(scene, 'DELETE', `${route}/lost`)).status).toBe(404);

  await asStaff(scene, 'DELETE', `${route}/${boardId}`);
  expect(stored(noteId)?.content).toBeUndefined();
  expect(scene.stores.db.all('SELECT id FROM edits WHERE element_id = ?', noteId)).toEqual([]);
  // The erased note still has its row, so the answer is 400 for an element that is gone for good,
  // not 404.
  expect((await asStaff(scene, 'PUT', `elements/${noteId}/restore`)).status).toBe(400);
});

it('deletes for good with the files that no copy needs', async ({ scene }) => {
  const { seed, stores, ann, boardId, homeId, noteId, stored } = scene;
  const store = () =>
    stores.storage.add(Buffer.from('x'), { filesOrigin: 'http://files', name: 'a', contentType: 'text/plain' });
  // Both files are used on the board that gets deleted, and the second also by an element on the
  // home board, which is not deleted.
  const [own, copied] = [await store(), await store()];
  for (const url of [own, copied]) seed.add('FILE', boardId, { content: { file: { url } } });
  seed.add('FILE', homeId, { content: { file: { url: copied } } });

  const { body } = await asStaff(scene, 'DELETE', `users/${ann.userId}/elements`, {
    elementIds: [boardId],
    full: true,
  });
  expect(body).toMatchObject({
    [boardId]: { assets: expect.arrayContaining([expect.objectContaining({ success: false, code: 'IN_USE' })]) },
  });
  // The file that only the deleted board used is gone. The other stays, as the IN_USE code in the
  // answer says.
  expect([own, copied].map((url) => !!stores.storage.find(url))).toEqual([false, true]);
  expect(stored(noteId)?.content).toBeUndefined();
});

it('shifts a canvas out of the negative while people watch, and back', async ({ scene }) => {
  const { seed, ann, bob, boardId, noteId, stored } = scene;
  // The end of the line reaches up to y -3 and the note lies at x -8, so the corner is (-8, -3)
  // and the shift is (8, 3).
  const lineId = seed.add('LINE', boardId, { content: { end: { x: 0, y: -3 } } });
  await ann.send(move(noteId, onCanvas(boardId, -8)));
  // An origin other than the default shows that the undo brings back the former one and not just
  // the positions.
  await ann.send(update(boardId, { canvasOrigin: { x: -10, y: 0 } }));
  // Takes the messages sent so far, so that the next look shows only those of the fix.
  await bob.take();
  const getPlaces = () => [
    stored(noteId)?.location?.position,
    stored(lineId)?.location?.position,
    stored(boardId)?.content?.canvasOrigin,
  ];

  await asStaff(scene, 'PUT', `elements/${boardId}/fix-origin`);
  expect(getPlaces()).toEqual([
    { x: 0, y: 3 },
    { x: 8, y: 3 },
    { x: 0, y: 0 },
  ]);
  // All the moves arrive in one message, followed by the new origin of the board.
  expect(await bob.take()).toMatchObject([{ type: 'ELEMENT_MOVE_MULTI' }, { type: 'ELEMENT_UPDATE' }]);
  // Nothing is negative now and the origin is the default, so there is nothing left to fix.
  expect((await asStaff(scene, 'PUT', `elements/${boardId}/fix-origin`)).status).toBe(400);

  await asStaff(scene, 'PUT', `elements/${boardId}/restore-locations`);
  // The stored shift is (-8, -3), which takes the note from (0, 3) to (-8, 0) and the line from
  // (8, 3) to (0, 0).
  expect(getPlaces()).toEqual([
    { x: -8, y: 0 },
    { x: 0, y: 0 },
    { x: -10, y: 0 },
  ]);
  expect((await asStaff(scene, 'PUT', `elements/${boardId}/restore-locations`)).status).toBe(400);
});

it('brings what lies far before a canvas back onto it, and leaves the rest in view', async ({ scene }) => {
  const { seed, boardId, noteId, stored } = scene;
  seed.change(noteId, { location: { parentId: boardId, section: 'CANVAS', position: { x: 20, y: 0 } } });
  const strayId = seed.add('CARD', boardId, {
    location: { parentId: boardId, section: 'CANVAS', position: { x: -1e7, y: 0 } },
  });
  await asStaff(scene, 'PUT', `elements/${boardId}/fix-origin`);
  // The far card counts as lying at x -500, so the shift is 500. It ends up at 0, and the note
  // goes from 20 to 520 instead of ten million away.
  expect([strayId, noteId].map((id) => stored(id)?.location?.position?.x)).toEqual([0, 520]);
});

it('mails staff an archive of the boards that the named user may read', async ({ scene }) => {
  const { seed, stores, origin, bob, eve, boardId, homeId } = scene;
  seed.change(boardId, { content: { title: 'Plan' } });
  // Of the three boards added inside, only this one should be exported: Bob is denied the second,
  // and the third is in the trash. Having the same title as its parent, it needs a number in its
  // file name.
  seed.add('BOARD', boardId, { content: { title: 'Plan' } });
  seed.add('BOARD', boardId, { acl: { [bob.userId]: -1 } });
  await scene.ann.send(move(seed.add('BOARD', boardId), inTrash(boardId)));
  async function start(id: string) {
    const headers = { Authorization: `Bearer ${eve.token}`, 'Content-Type': 'application/json' };
    const body = JSON.stringify({ userId: bob.userId, fileType: ExportMimeType.PLAIN_TEXT });
    return (await fetch(`${origin}/media/export/${id}/bulk`, { method: 'POST', headers, body })).status;
  }

  expect(await start(boardId)).toBe(403);
  stores.users.update(eve.userId, { role: 'STAFF' });
  // Being staff is not enough for Ann's home board, as the export is made for Bob. The shared
  // board is accepted.
  expect([await start(homeId), await start(boardId)]).toEqual([400, 200]);
  const getMail = () => createMailer(stores, () => origin).getSent()[0];
  // The archive is finished after the request has been answered, so the test waits for the mail.
  await vi.waitFor(() => expect(getMail()).toMatchObject({ to: eve.email, subject: 'Plan.zip is ready' }), 10_000);
  const archive = await (await fetch(getMail()?.links[0] ?? '')).bytes();
  expect(Object.keys(unzipSync(archive))).toEqual(['Plan.txt', 'Plan (2).txt']);
});

it("finds the digest's events that no notification tells of, and escapes titles", async ({ scene }) => {
  const { seed, stores, ann, bob, boardId, homeId } = scene;
  // Noon of yesterday lies between six o'clock yesterday and six o'clock today, whatever the time
  // at which the test runs.
  const time = new Date(Date.now() - DAY).setHours(12);
  const addChange = (parentId: string, modifiedBy: string, modifiedTime = time) =>
    seed.add('CARD', parentId, { meta: { modifiedBy, modifiedTime } });
  const [toldId, missedId] = [addChange(boardId, ann.userId), addChange(boardId, ann.userId)];
  // Bob's own change counts as input but is not used, as it is no news to him. The next two do not
  // count at all: one is on a board that Bob does not share, the other a day too early. That makes
  // 3 events found and 2 used.
  addChange(boardId, bob.userId);
  addChange(homeId, ann.userId);
  addChange(boardId, ann.userId, time - DAY);
  seed.change(boardId, { content: { title: '<b>' } });
  // The notification tells of one of Ann's two changes, so the other has to turn up as missing.
  const details = { elementChanges: { [toldId]: { elementType: 'CARD' as const, modifiedBy: ann.userId } } };
  stores.notifications.save({
    _id: 'n',
    type: 'BOARD_UPDATE',
    userId: bob.userId,
    elementId: boardId,
    timestamp: time,
    details,
  });

  const { body } = await asStaff<DigestAnswer>(
    scene,
    'GET',
    `activity-digest?userId=${bob.userId}&dayOffset=0&sendHour=6`,
  );
  expect(body).toMatchObject({
    expected: { data: { inputCount: 3, usedCount: 2 }, template: expect.stringContaining('&lt;b&gt;') },
    cached: { data: { inputCount: 1, usedCount: 1 } },
    missingBoardEvents: [{ elementId: missedId }],
  });
});

it('lets an experiment decide who makes public templates, and tells open windows of a change', async ({ scene }) => {
  const { bob, boardId, stored } = scene;
  await asStaff(scene, 'PUT', 'experiments/publicTemplateCreation', { experiment: { globalEnabled: true } });
  // Bob's window learns of the experiment at once, without signing in again or loading anew.
  expect(await bob.take()).toMatchObject([
    {
      type: 'USER_UPDATE',
      userId: bob.userId,
      changes: { experiments: expect.arrayContaining(['publicTemplateCreation']) },
    },
  ]);
  await bob.send(update(boardId, { isPublicTemplate: true }));
  expect(stored(boardId)?.content?.isPublicTemplate).toBe(true);
});
