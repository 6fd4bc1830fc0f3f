import { range } from 'es-toolkit';
import { expect } from 'vitest';
import { PERMISSION_TOKENS_ROUTE, type PermissionTokensResponse } from '#common/api/permissionsApi.ts';
import { it } from '#server/testing/sharedBoard.ts';

it('lets a session hold a few hundred links, of which the latest count, and a guest ask for no more', async ({
  scene,
}) => {
  const { stores, boardId, noteId, eve, request } = scene;
  const session = { sid: 'eve', userId: eve.userId, deviceId: null, createdAt: 1, lastSeen: 1 };
  const links = range(1000).map(
    (index) =>
      ({
        id: `link${index}`,
        aclId: `acl${index}`,
        boardId,
        value: 1,
        status: 'ACTIVE',
        passwordHash: null,
        passwordVersion: 0,
      }) as const,
  );
  for (const link of links) stores.permissions.save(link);
  const getHeld = () => stores.permissionTokens.getHolder(session).links?.map(({ aclId }) => aclId) ?? [];
  const show = async (shown: typeof links) =>
    stores.permissionTokens.present(
      session,
      await Promise.all(shown.map((link) => stores.permissionTokens.issue(link))),
    );

  const asked = await request<PermissionTokensResponse>(
    `${PERMISSION_TOKENS_ROUTE}?ids=${links.map(({ id }) => id)}&elementIds=${noteId}`,
  );
  expect(asked.body.tokens).toHaveLength(300);

  await show(links);
  expect(getHeld()).toHaveLength(300);
  for (const link of links.slice(0, 250)) await show([link]);
  expect(getHeld()).toEqual([...links.slice(950), ...links.slice(0, 250)].map(({ aclId }) => aclId));

  stores.permissions.save({ ...links[0], status: 'REVOKED' });
  expect(getHeld()).toHaveLength(299);
});
