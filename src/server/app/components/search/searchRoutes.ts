import { BOARD_SEARCH_ROUTE, ELEMENT_SEARCH_ROUTE } from '#common/api/searchApi.ts';
import { readNumber, readText } from '../../http/input.ts';
import { JsonText, type Route, type UserCall } from '../../http/route.ts';

const readRequest = ({ query, user }: UserCall) => ({ userId: user._id, text: readText(query, 'query') ?? '' });

async function searchElements(call: UserCall) {
  const request = readRequest(call);
  await call.searchIndex.whenCurrent();
  return new JsonText(await call.searchThread.ask(call.user._id, { kind: 'elements', request }));
}

async function searchBoards(call: UserCall) {
  const size = readNumber(call.query, 'size');
  const request = {
    ...readRequest(call),
    sort: readText(call.query, 'sort') === 'modified' ? ('modified' as const) : ('viewed' as const),
    offset: Math.max(0, Math.floor(readNumber(call.query, 'offset') ?? 0)),
    size: size && Math.floor(size),
  };
  await call.searchIndex.whenCurrent();
  return new JsonText(await call.searchThread.ask(call.user._id, { kind: 'boards', request }));
}

export const searchRoutes: Route[] = [
  { method: 'GET', path: ELEMENT_SEARCH_ROUTE, handle: searchElements },
  { method: 'GET', path: BOARD_SEARCH_ROUTE, handle: searchBoards },
];
