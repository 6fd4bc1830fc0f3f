import { limitAsync, range } from 'es-toolkit';
import { expect } from 'vitest';
import { PRESIGN_ROUTE, type PresignResponse } from '#common/api/attachmentsApi.ts';
import { BOARDS_ROUTE } from '#common/api/elementsApi.ts';
import { APP_INIT_ROUTE, CURRENT_USER_ROUTE } from '#common/api/usersApi.ts';
import { createDrawing } from '#common/drawings/drawingContent.ts';
import type { DrawingPaths } from '#common/drawings/drawingModel.ts';
import { getFullness, splitByRoom } from '#common/drawings/drawingRoom.ts';
import { leaveOutPoints } from '#common/drawings/leaveOutPoints.ts';
import { SKETCH_DEFAULT_FRAME } from '#common/drawings/sketches/sketchConstants.ts';
import { writeStroke } from '#common/drawings/testing/strokeBuilder.ts';
import { createAccount } from './app/components/users/createAccount.ts';
import { hashCheaply } from './testing/hashCheaply.ts';
import { createPng } from './testing/sampleFiles.ts';
import { batch, create, it, update } from './testing/sharedBoard.ts';
import { connectSocket } from './testing/testSocket.ts';

it('lets a class of guests, ten windows of one person and a school at one address work without a limit', async ({
  scene,
}) => {
  const { ann, boardId, noteId, request, seed, stores, origin } = scene;
  for (const _ of range(500)) seed.add('CARD', boardId, { content: { textContent: 'A tree. '.repeat(50) } });
  const { email, password } = ann;
  const link = seed.publish(boardId);
  const tokens = await stores.permissionTokens.issue(link);
  const ask = (route: string, token?: string) => request(route, { token }).then(({ status }) => status);

  const guests = range(30).map((at) => ask(`${BOARDS_ROUTE}?ids=${boardId}&tokens=${tokens}&deviceId=guest${at}`));
  const pupils = range(30).map(async () => (await request('auth/login', { body: { email, password } })).status);
  const windows = range(10).map(async (at) => {
    const { socket, send } = await connectSocket(origin, ann, [boardId]);
    const loads = [CURRENT_USER_ROUTE, APP_INIT_ROUTE, `${BOARDS_ROUTE}?ids=${boardId}`].map((route) =>
      ask(route, ann.token),
    );
    const edits: (number | undefined)[] = [];
    for (const edit of range(5)) edits.push((await send(update(noteId, { title: `${at} ${edit}` }))).status);
    socket.close();
    return [...(await Promise.all(loads)), ...edits];
  });
  const statuses = (await Promise.all([...guests, ...pupils, ...windows])).flat();
  expect(statuses).toEqual(Array(30 + 30 + 10 * 8).fill(200));
}, 60_000);

it('takes an hour of pen on paper in one sketch, and any drawing that its editor takes', async ({ scene }) => {
  const { ann, boardId, seed } = scene;
  const copy = (paths: DrawingPaths, times: number) =>
    range(times).flatMap((time) => paths.map((path) => ({ ...path, id: `${path.id}${time}` })));
  const minutes = range(3 * 48).map((at) => leaveOutPoints(writeStroke(`${at}`, (at % 20) * 160, (at % 24) * 80), 2));
  const hour = copy(minutes, 20);
  expect(getFullness(hour)).toBeUndefined();

  const [most] = splitByRoom(copy([writeStroke('line', 2500, 2000, 10)], 100));
  for (const paths of [hour, most]) {
    const drawing = createDrawing(paths, SKETCH_DEFAULT_FRAME);
    const sketchId = seed.add('SKETCH', boardId, { content: {} });
    expect(await ann.send(update(sketchId, { drawing }))).toMatchObject({ status: 200 });
  }
}, 60_000);

it('takes 300 photos that are dropped at once', async ({ scene }) => {
  const { ann, boardId, newId, request } = scene;
  const ids = range(300).map(newId);
  const places = ids.map((id) => create(id, boardId, 'IMAGE'));
  expect(await ann.send(batch(...places))).toMatchObject({ status: 200 });

  const photo = new Uint8Array(await createPng(40, 30));
  const type = 'image/png';
  const send = limitAsync(async (elementId: string) => {
    const ticket = { elementId, fileType: 'IMAGE', filename: `${elementId}.png`, contentType: type };
    const { status, body } = await request<PresignResponse>(PRESIGN_ROUTE, {
      token: ann.token,
      body: { ...ticket, fileSize: photo.length },
    });
    const put = await fetch(body.presignedUrl, { method: 'PUT', headers: { 'content-type': type }, body: photo });
    const original = body.presignedUrl.replace(/\?.*/, '');
    return [status, put.status, (await ann.send(update(elementId, { image: { original } }))).status];
  }, 4);
  expect((await Promise.all(ids.map(send))).flat()).toEqual(Array(900).fill(200));
}, 60_000);

it('signs a whole school in from one address in the morning, when every fifth attempt is mistyped', async ({
  scene,
}) => {
  const { request, stores } = scene;
  const passwordHash = hashCheaply('a secret');
  const names = { givenName: 'A', familyName: 'Pupil', subscribeToProductUpdates: false };
  const pupils = range(240).map((at) => `pupil${at}@example.com`);
  for (const email of pupils) createAccount(stores, { email, ...names }, passwordHash);

  const signIn = async (email: string, password: string) =>
    (await request('auth/login', { body: { email, password } })).status;
  const mistyped = await Promise.all(pupils.slice(0, 60).map((email) => signIn(email, 'a sceret')));
  const signedIn = await Promise.all(pupils.map((email) => signIn(email, 'a secret')));
  expect([new Set(mistyped), new Set(signedIn)]).toEqual([new Set([401]), new Set([200])]);
}, 60_000);
