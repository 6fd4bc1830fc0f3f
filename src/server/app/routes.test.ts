import { describe, expect } from 'vitest';
import { ACCESS_BITS, PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { it, type Scene } from '../testing/sharedBoard.ts';
import type { Route } from './http/route.ts';
import { ROUTES } from './routes.ts';

const SECRET = 'marmalade';

/** Every id that a route may ask for is one of Ann's, whose board the caller wants to get at. */
async function call({ request, ann, boardId, noteId }: Scene, route: Route, permissionId: string, token?: string) {
  const ids = { boardId, elementId: noteId, userId: ann.userId, permissionId, id: noteId };
  const path = route.path.replaceAll(/:(\w+)/g, (_match, name: keyof typeof ids) => ids[name] ?? 'unknown');
  const body = { ...ids, password: 'long enough', elementIds: [noteId], deviceId: 'laptop' };
  const query = new URLSearchParams({ ...ids, ids: [boardId, noteId, ann.userId].join(), query: SECRET });
  const answer = await request(`${path}?${query}`, {
    token,
    method: route.method,
    body: route.method === 'GET' ? undefined : body,
    headers: { accept: 'application/json' },
  }).catch(() => undefined); // The route answers a page, not data.
  return { name: `${route.method} ${route.path}`, status: answer?.status, text: JSON.stringify(answer?.body) };
}

describe('every route', () => {
  it.for([
    ['a guest', undefined, 401],
    ['a removed editor', ACCESS_BITS.BLOCKED, 403],
    ['a stranger', 0, 403],
    ['a reader', PERMISSION_VALUES.READ_ONLY, 403],
    ['a commenter', PERMISSION_VALUES.READ_AND_FEEDBACK, 403],
  ] as const)(
    'that changes or shows who has a board, and every staff route, refuses %s',
    async ([, value, refusal], { scene }) => {
      const { seed, stores, boardId, eve } = scene;
      stores.users.update(eve.userId, { isEmailVerified: true });
      if (value) seed.grant(boardId, eve.userId, value);
      const permissionId = seed.publish(boardId).id;
      // A new route that readers may call belongs here.
      const mayBeCalled = /(validate-password|editors)$/;
      const guarded = ROUTES.filter(
        ({ path }) => /^(admin\/|elements\/:boardId)/.test(path) && !mayBeCalled.test(path),
      );

      for (const route of guarded) {
        const { name, status } = await call(scene, route, permissionId, value === undefined ? undefined : eve.token);
        expect(status, name).toBe(refusal);
      }
    },
  );

  it('that a guest may call tells nothing of private boards and of people’s addresses', async ({ scene }) => {
    const { seed, ann, boardId, noteId } = scene;
    for (const id of [boardId, noteId]) seed.change(id, { content: { title: SECRET, textContent: SECRET } });
    const open = ROUTES.filter(({ access }) => access === 'guest' || access === 'open');
    expect(open).not.toHaveLength(0);

    for (const route of open) {
      const { name, status = 200, text = '' } = await call(scene, route, 'unknown');
      expect(status, name).toBeLessThan(500);
      expect(text, name).not.toMatch(new RegExp(`${SECRET}|${ann.email}`));
    }
  });
});
