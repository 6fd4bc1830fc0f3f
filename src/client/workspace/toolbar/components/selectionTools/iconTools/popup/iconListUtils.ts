import { uniqBy } from 'es-toolkit';
import { getAcronyms, makeStringIconDef } from '#client/components/elementIcon/elementIconUtils.ts';
import { BOARD_DEFAULT_TITLE } from '#common/boards/boardConstants.ts';
import type { ImQVElement, MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId, getIcon, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { IconPopupMode, LETTERS_CATEGORY, RECOMMENDED_CATEGORY } from '../iconToolConstants.ts';
import type { IconsPopupState } from './iconsPopupReducer.ts';

const RECOMMENDED_COUNT = 8;
const RECENT_SEARCH_COUNT = 5;

const LETTERS_AND_NUMBERS = [...'abcdefghijklmnopqrstuvwxyz0123456789'];

const isSearchMode = (mode: string) => !Object.values<string>(IconPopupMode).includes(mode);

/** The one form in which a text is searched for and its results are kept. */
export const toIconQuery = (text: string) => text.trim().replace(/\s+/g, ' ').toLowerCase();

/** What must be searched for to fill the mode, if anything. */
export function getIconQuery(mode: string, element: MaybeElement) {
  if (mode !== IconPopupMode.DEFAULT) return isSearchMode(mode) ? mode : undefined;
  const title = getTitle(element) ?? '';
  return title === BOARD_DEFAULT_TITLE ? '' : toIconQuery(title);
}

const getLetterIcons = (element: MaybeElement) =>
  uniqBy(
    [...getAcronyms(getTitle(element)), ...LETTERS_AND_NUMBERS].map((letters) => makeStringIconDef(letters)),
    ({ id }) => id,
  );

/** Nothing while the icons are still to come. */
export function getIconList(state: IconsPopupState, mode: string, element: MaybeElement) {
  if (mode === IconPopupMode.LETTERS) return getLetterIcons(element);

  const query = getIconQuery(mode, element);
  if (query === undefined) return [];

  const found = state.get('searchResults').get(query) ?? undefined;
  return found && mode === IconPopupMode.DEFAULT
    ? [...found, ...getLetterIcons(element)].slice(0, RECOMMENDED_COUNT)
    : found;
}

/** The element's latest searches, then the categories. */
export function getIconModes(state: IconsPopupState, element: MaybeElement) {
  const modes = state.get('elementSearches').get(getElementId(element) ?? '') ?? [];
  const searches = modes.filter(isSearchMode).slice(0, RECENT_SEARCH_COUNT);
  return [...searches.map((text) => ({ slug: text, title: text })), RECOMMENDED_CATEGORY, LETTERS_CATEGORY];
}

export const getIsIconActive = (selectedElements: Iterable<ImQVElement>, icon: BoardIcon) =>
  [...selectedElements].every((element) => getIcon(element)?.id === icon.id);
