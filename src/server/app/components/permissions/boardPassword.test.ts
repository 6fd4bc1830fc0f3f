import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { BoardsResponse } from '#common/api/elementsApi.ts';
import { MINUTE } from '#common/utils/timeUtil.ts';
import { hashCheaply } from '#server/testing/hashCheaply.ts';
import { startTestService, type TestService } from '#server/testing/testService.ts';

let service: TestService;
let homeId: string;
beforeAll(async () => {
  service = await startTestService({ url: 'https://boards.example.org', filesUrl: 'https://files.example.org' });
  ({ homeId } = await service.signUp());
});
afterAll(() => service.close());

const publishLocked = () =>
  service.seed.publish(service.seed.add('BOARD', homeId), { passwordHash: hashCheaply('sesame') });

const validate = (boardId: string, permissionId: string, password: string, address = '192.0.2.1') =>
  service.request<{ success: boolean; token?: string }>(`elements/${boardId}/validate-password`, {
    body: { permissionId, password },
    headers: { 'X-Forwarded-For': address },
  });

it('opens a board and those in it by the right password, until that changes', async () => {
  const link = publishLocked();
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

it('answers sixty guesses and then ten a minute, even side by side, and keeps nobody out who comes from elsewhere', async ({
  onTestFinished,
}) => {
  const { boardId, id } = publishLocked();
  const countAnswers = async (guesses: number) => {
    const answers = await Promise.all(Array.from({ length: guesses }, () => validate(boardId, id, 'guess')));
    return answers.filter(({ status }) => status === 200).length;
  };
  expect(await countAnswers(62)).toBe(60);
  expect((await validate(boardId, id, 'sesame')).status).toBe(429);
  expect((await validate(boardId, id, 'sesame', '192.0.2.2')).body.success).toBe(true);

  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + MINUTE);
  onTestFinished(() => clock.mockRestore());
  expect(await countAnswers(12)).toBe(10);
});

it('lets a whole class in at once, also when every second one mistypes', async () => {
  const { boardId, id } = publishLocked();
  const passwords = Array.from({ length: 30 }, (_, at) => (at % 2 === 0 ? 'sesamy' : 'sesame'));
  const answers = await Promise.all(passwords.map((password) => validate(boardId, id, password)));
  expect(answers.map(({ body }) => body.success)).toEqual(passwords.map((password) => password === 'sesame'));
});
