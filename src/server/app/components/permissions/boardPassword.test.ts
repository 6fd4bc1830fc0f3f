import { afterAll, beforeAll, expect, it } from 'vitest';
import type { BoardsResponse } from '#common/api/elementsApi.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';
import { hashPassword } from '../auth/passwords.ts';

let service: TestService;
let homeId: string;
beforeAll(async () => {
  service = await startTestService({ url: 'https://boards.example.org', filesUrl: 'https://files.example.org' });
  ({ homeId } = await service.signUp());
});
afterAll(() => service.close());

const publishLocked = async () =>
  service.seed.publish(service.seed.add('BOARD', homeId), { passwordHash: await hashPassword('sesame') });

const validate = (boardId: string, permissionId: string, password: string, address = '192.0.2.1') =>
  service.request<{ success: boolean; token?: string }>(`elements/${boardId}/validate-password`, {
    body: { permissionId, password },
    headers: { 'X-Forwarded-For': address },
  });

it('opens a board and those in it by the right password, until that changes', async () => {
  const link = await publishLocked();
  const childId = service.seed.add('BOARD', link.boardId);
  const getRefusal = async (token?: string) =>
    (await service.request<BoardsResponse>(`elements/boards?ids=${childId}&tokens=${token}`)).body.errors?.[childId]
      ?.code;

  expect((await validate(childId, link.id, 'wrong')).body).toEqual({ success: false });
  expect((await validate(homeId, link.id, 'sesame')).status).toBe(403);

  const { token } = (await validate(childId, link.id, 'sesame')).body;
  expect(await getRefusal(token)).toBeUndefined();

  service.stores.permissions.save({ ...link, passwordVersion: link.passwordVersion + 1 });
  expect(await getRefusal(token)).toBe('BOARD_PASSWORD_PROTECTED');
});

it('answers ten guesses a minute, even side by side, and keeps nobody out who comes from elsewhere', async () => {
  const { boardId, id } = await publishLocked();
  const answers = await Promise.all(Array.from({ length: 12 }, () => validate(boardId, id, 'guess')));
  expect(answers.filter(({ status }) => status === 429)).toHaveLength(2);
  expect((await validate(boardId, id, 'sesame')).status).toBe(429);
  expect((await validate(boardId, id, 'sesame', '192.0.2.2')).body.success).toBe(true);
});

it('lets a whole class in at once, also after a few wrong passwords', async () => {
  const { boardId, id } = await publishLocked();
  const passwords = Array.from({ length: 30 }, (_, at) => (at % 10 === 0 ? 'sesamy' : 'sesame'));
  const answers = await Promise.all(passwords.map((password) => validate(boardId, id, password)));
  expect(answers.map(({ body }) => body.success)).toEqual(passwords.map((password) => password === 'sesame'));
});
