import { expect } from 'vitest';
import { it } from '#server/testing/sharedBoard.ts';

it('stores the sound reports of a guest, each at a time of its own', async ({ scene }) => {
  const changes = [
    {},
    {},
    { reason: 'BORING' },
    { email: 'nobody' },
    { otherDetails: 'x'.repeat(2001) },
    { boardId: scene.noteId },
  ];
  const report = { boardId: scene.boardId, reason: 'SPAM', source: 'USER' };
  const answers = await Promise.all(
    changes.map((change) => scene.request('content-reports', { body: { ...report, ...change } })),
  );

  expect(answers.map(({ status }) => status)).toEqual([200, 200, 400, 400, 400, 404]);
  expect(scene.stores.db.all('SELECT DISTINCT reported_at FROM content_reports')).toHaveLength(2);
});
