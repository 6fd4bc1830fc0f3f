import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { RegisterRequest } from '#common/api/authApi.ts';
import type { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getGlobalClientId } from '#common/uid/ClientIdInstance.ts';
import { PASSWORD_COST } from '../app/components/auth/passwords.ts';
import type { StoredElement } from '../app/components/elementStore/elementRows.ts';
import type { StoredPermission } from '../app/components/permissions/permissionStore.ts';
import { createLinkIds } from '../app/components/sharing/publication.ts';
import type { Stores } from '../app/serviceContext.ts';
import { startService } from '../service.ts';
import { readSettings, type Settings } from '../settings.ts';
import { type ApiRequest, callApi, noteOutboxKey, signUp } from './apiClient.ts';
import { requireDirectReads } from './statementPlans.ts';

// Nearly every test signs up some people, and their passwords would take longer than the rest of it.
Object.assign(PASSWORD_COST, { N: 2, p: 1 });

/** An id that anybody may give to something new. Those of `stores.ids` are the service's own. */
export const makeNewId = () => getGlobalClientId().getElementId();

/** Writes test data straight into the database. */
function createSeeder({ ids, elements, permissions }: Stores) {
  function change(id: string, changes: Partial<StoredElement>) {
    const element = elements.get(id);
    if (!element) throw new Error(`There is no element ${id}.`);
    elements.save({ ...element, ...changes });
  }

  const grant = (boardId: string, aclId: string, value: number) =>
    change(boardId, { acl: { ...elements.get(boardId)?.acl, [aclId]: value } });

  return {
    change,
    grant,

    add(elementType: ElementType, parentId: string, fields: Partial<StoredElement> = {}) {
      const _id = ids.nextElementId();
      elements.save({ _id, elementType, location: { parentId, section: 'CANVAS' }, content: {}, meta: {}, ...fields });
      return _id;
    },

    move: (id: string, parentId: string, section: BoardSection = 'CANVAS') =>
      change(id, { location: { parentId, section } }),

    publish(boardId: string, fields: Partial<StoredPermission> = {}) {
      const permission: StoredPermission = {
        ...createLinkIds(),
        boardId,
        value: 1,
        status: 'ACTIVE',
        passwordHash: null,
        passwordVersion: 0,
        ...fields,
      };
      permissions.save(permission);
      grant(boardId, permission.aclId, permission.value);
      return permission;
    },
  };
}

/** The real service in this process, on a free port and with data of its own. */
export async function startTestService({ pageDir, ...overrides }: Partial<Settings> = {}) {
  const dataDir = await mkdtemp(join(tmpdir(), 'quorvine-test-'));
  const settings = {
    ...readSettings({}),
    port: 0,
    filesPort: 0,
    dataDir,
    pageDir: pageDir ?? join(dataDir, 'page'),
    ...overrides,
  };
  const { origin, stores, close } = await startService(settings);
  noteOutboxKey(origin, settings.dataDir);

  return {
    origin,
    stores,
    settings,
    seed: createSeeder(stores),
    request: <Body = unknown>(route: string, request?: ApiRequest) => callApi<Body>(origin, route, request),
    signUp: (fields?: Partial<RegisterRequest>) => signUp(origin, fields),
    async close() {
      await close();
      await rm(dataDir, { recursive: true, force: true });
      requireDirectReads();
    },
  };
}

export type TestService = Awaited<ReturnType<typeof startTestService>>;
