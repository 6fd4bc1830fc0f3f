import { MEDIA_ROUTES } from '#server/app/components/media/serveMedia.ts';
import type { Route } from '#server/app/http/route.ts';
import { ROUTES } from '#server/app/routes.ts';
import type { Guesses } from './guesses.ts';
import type { Scene } from './scene.ts';

/** These would only end Eve's own account or session. */
const FAREWELLS = ['GET api/auth/clear-session', 'DELETE api/users/me'];

const toRequests = (prefix: string, routes: readonly Route[]) =>
  routes.map(({ method, path, access }) => ({ method, path: `${prefix}/${path}`, isForGuests: !!access }));

const REQUESTS = [...toRequests('api', ROUTES), ...toRequests('media', MEDIA_ROUTES)].filter(
  ({ method, path }) => !FAREWELLS.includes(`${method} ${path}`),
);
/** What hands contents out, and what decides who gets them, is asked for more often than the rest. */
const NEAR = REQUESTS.filter(({ path }) =>
  /^(api\/(elements|comments|users\/me|notifications)|media\/export)/.test(path),
);

/** What takes things away from others. */
const ENDING = NEAR.filter(({ method }) => method === 'DELETE');

/** What names people. */
const NAMING = REQUESTS.filter(({ method, path }) => method === 'GET' && /(editors|app-init)$/.test(path));

/** Makes requests for every route, each with all that any of them asks for. */
export function createHostileRequests(scene: Scene, guesses: Guesses) {
  const { roll, pick, people, insiders, eve, linksOfEve } = scene;
  const { maybe, pickId, pickBoardId, pickCommentId, pickPlace, pickNewId } = guesses;

  return (isGuest: boolean) => {
    const requests = (pick([NEAR, NEAR, NEAR, NEAR, NAMING, ENDING, REQUESTS]) ?? NEAR).filter(
      ({ isForGuests }) => isForGuests || !isGuest,
    );
    const { method, path } = pick(requests) ?? REQUESTS[0];
    const ids = [pickId(), pickId(), pickBoardId(), pickBoardId(), pickCommentId()];
    const permissionId = pick([...linksOfEve]) ?? 'unknown';
    const named = { boardId: pickBoardId(), elementId: pickId(), id: pickId(), userId: pick(people)?.userId ?? '' };
    const getParam = (_match: string, name: string) => Object.entries({ ...named }).find(([key]) => key === name)?.[1];
    const address = path.replace(/:(\w+)/g, (...match) => getParam(...(match as [string, string])) ?? permissionId);
    if (method === 'GET') {
      const query = new URLSearchParams({
        ...{ ...named, ids: ids.join(), elementIds: ids.join(), permissionId, query: `${pick(insiders)?.name}says` },
        ...{ loadAncestors: `${roll(2) > 0}`, loadNextBoards: `${roll(2) > 0}`, 'other-users': `${roll(2) > 0}` },
        ...maybe({ afterTimestamp: '0' }),
      });
      return { method, address: `${address}?${query}`, said: `${address} for ${ids}` };
    }
    const copy = { originalElementId: pickId(), newElementId: pickNewId(), newElementLocation: pickPlace() };
    const body = {
      ...{
        ...named,
        permissionId,
        elementIds: ids,
        elements: [copy],
        password: 'a guess',
        commentsEnabled: maybe(true),
      },
      ...{
        filename: 'a.txt',
        contentType: 'text/plain',
        fileSize: 5,
        format: 'linear',
        sessionId: 'a',
        source: 'USER',
      },
      ...{ fileType: path.startsWith('media') ? 'text/plain' : 'FILE', includeChildBoards: true, reason: 'OTHER' },
      ...{ permissions: 15, addUserIds: [eve.userId], addNewUserEmails: [eve.email], targetParentId: eve.homeId },
    };
    const said = path.endsWith('duplicate') ? `${address} of ${JSON.stringify(copy)}` : address;
    return { method, address, body: JSON.stringify(body), said };
  };
}
