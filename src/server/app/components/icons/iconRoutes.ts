/*
 * Answers requests for icons: a search that guests may use, and a list and an edit for staff. Each
 * handler takes the icons from getIcons, which reads the settings anew, so an edit counts from the
 * next request on.
 */
import { clamp, compact } from 'es-toolkit';
import { ADMIN_ICONS_ROUTE, ICONS_PAGE_SIZE, type ManagedIcon } from '#common/api/adminApi.ts';
import { ICON_SEARCH_COUNT, ICONS_ROUTE, TITLE_ICON_QUERY } from '#common/icons/iconConstants.ts';
import type { IconSearchAnswer } from '#common/icons/iconTypes.ts';
import { readCount, readFlag, readList, readNumber, readText } from '../../http/input.ts';
import { notFound } from '../../http/refusals.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { staffRoute } from '../admin/staffRoute.ts';
import { guessIcon } from './guessIcon.ts';
import { type CatalogueIcon, getFallbackIcons, getIcons, saveIconSettings, toBoardIcon } from './iconCatalogue.ts';
import { searchIcons } from './iconSearch.ts';

const MAX_COUNT = 100;

function findIcons({ db, query }: GuestCall): IconSearchAnswer {
  // A count of 500 becomes 100 and a negative one 0.
  const count = clamp(readNumber(query, 'count') ?? ICON_SEARCH_COUNT, 0, MAX_COUNT);
  const all = getIcons(db);
  const search = readText(query, 'search')?.trim();
  // A title gets one icon or none, whatever the count. Without any text it falls through to the
  // general icons.
  if (search && readText(query, 'queryType') === TITLE_ICON_QUERY)
    return { icons: compact([guessIcon(all, search)]).map(toBoardIcon) };

  const icons = search ? searchIcons(all, search) : getFallbackIcons(all);
  return { icons: icons.slice(0, count).map(toBoardIcon) };
}

/**
 * The field named png holds an SVG, which toBoardIcon has already encoded as base64.
 */
const toManagedIcon = (icon: CatalogueIcon): ManagedIcon => ({
  id: icon.id,
  png: `data:image/svg+xml;base64,${toBoardIcon(icon).svg}`,
  fallback: icon.fallback,
  keywords: icon.terms,
});

function listManagedIcons({ db, query }: UserCall) {
  const search = readText(query, 'search')?.trim();
  const offset = readCount(query, 'offset') ?? 0;
  const found = search ? searchIcons(getIcons(db), search) : getIcons(db);
  // getFallbackIcons also sorts, so with this flag the order by score is lost.
  const icons = readFlag(query, 'fallback') ? getFallbackIcons(found) : found;
  return { icons: icons.slice(offset, offset + (readCount(query, 'limit') ?? ICONS_PAGE_SIZE)).map(toManagedIcon) };
}

function editIcon({ db, params, body }: UserCall) {
  // Looking the icon up first keeps settings from being saved for unknown ids.
  const icon = getIcons(db).find(({ id }) => id === params.iconId);
  if (!icon) throw notFound('There is no such icon.');

  const [terms, fallback] = [readList(body, 'keywords'), readFlag(body, 'fallback')];
  saveIconSettings(db, icon.id, terms, fallback);
  // The spread icon still has its old keywords, but toManagedIcon reads only the terms.
  return { icon: toManagedIcon({ ...icon, terms, fallback }) };
}

export const iconRoutes: Route[] = [
  { method: 'GET', path: ICONS_ROUTE, access: 'guest', handle: findIcons },
  staffRoute('GET', ADMIN_ICONS_ROUTE, listManagedIcons),
  staffRoute('PUT', `${ADMIN_ICONS_ROUTE}/:iconId`, editIcon),
];
