import { clamp } from 'es-toolkit';
import { ICON_SEARCH_COUNT, ICONS_ROUTE } from '#common/icons/iconConstants.ts';
import type { IconSearchAnswer } from '#common/icons/iconTypes.ts';
import { readNumber, readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { toBoardIcon } from './iconCatalogue.ts';
import { searchIcons } from './iconSearch.ts';

const MAX_COUNT = 100;

function findIcons({ query }: GuestCall): IconSearchAnswer {
  const count = clamp(readNumber(query, 'count') ?? ICON_SEARCH_COUNT, 0, MAX_COUNT);
  const icons = searchIcons(readText(query, 'search') ?? '');
  return { icons: icons.slice(0, count).map(toBoardIcon) };
}

export const iconRoutes: Route[] = [{ method: 'GET', path: ICONS_ROUTE, access: 'guest', handle: findIcons }];
