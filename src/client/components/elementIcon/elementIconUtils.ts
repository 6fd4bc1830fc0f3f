import { range, uniq } from 'es-toolkit';
import { BOARD_DEFAULT_TITLE } from '#common/boards/boardConstants.ts';
import { BoardIconType } from '#common/icons/iconConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { isStopWord } from '#common/utils/stopWords.ts';
import { slugify, splitLetters } from '#common/utils/stringUtil.ts';

export const STRING_ICON_MAX_LENGTH = 4;

function getTitleLetters(title: string) {
  const allWords = slugify(title).split('-').filter(Boolean);
  const words = (allWords.length > 2 ? allWords.filter((word) => !isStopWord(word)) : allWords).map(splitLetters);
  return words.length === 1 ? words.flat() : words.flatMap((letters) => letters.slice(0, 1));
}

/** The letters that could stand for a board, best first: "kiwi lime mango" gives klm, kl, k, l and m. */
export function getAcronyms(title: string | null | undefined): string[] {
  if (!title || title === BOARD_DEFAULT_TITLE) return [];

  const letters = getTitleLetters(title);
  const lengths = range(Math.min(STRING_ICON_MAX_LENGTH, letters.length), 0, -1);
  return uniq([...lengths.map((length) => letters.slice(0, length).join('')), ...letters]);
}

export const getFirstIconString = (title: string | null | undefined) => getAcronyms(title).at(0);

export const makeStringIconDef = (letters: string, prefix = 'str'): BoardIcon => ({
  type: BoardIconType.STRING,
  id: `${prefix}-${letters}`,
  string: letters.toUpperCase(),
});
