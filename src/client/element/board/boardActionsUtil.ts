import { compact, countBy, sample } from 'es-toolkit';
import { BOARD_DEFAULT_TITLE } from '#common/boards/boardConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getColor, getIcon } from '#common/elements/utils/elementPropertyUtils.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import { prop } from '#common/utils/immutableHelper.ts';

const NEW_BOARD_COLORS = ['BLUE', 'ORANGE', 'GREEN', 'PURPLE', 'RED', 'CYAN', 'PINK', 'BROWN'];

export const isUpdatingDefaultTitle = (currentTitle: string | null | undefined, title: string) =>
  currentTitle === BOARD_DEFAULT_TITLE && title !== BOARD_DEFAULT_TITLE;

/** The first candidate that none of the elements has; the very first when all are taken. */
export function pickUnusedIcon(icons: (BoardIcon | null | undefined)[], elements: MaybeElement[]) {
  const usedIds = new Set(elements.map((element) => prop('id', getIcon(element))));
  const candidates = compact(icons);
  return candidates.find(({ id }) => !usedIds.has(id)) ?? candidates[0];
}

/** One of the colours that the elements have least. */
export function pickRareColor(elements: MaybeElement[]) {
  const counts = countBy(elements, (element) => String(getColor(element)));
  const getCount = (color: string) => counts[color] ?? 0;
  const lowest = Math.min(...NEW_BOARD_COLORS.map(getCount));
  return sample(NEW_BOARD_COLORS.filter((color) => getCount(color) === lowest));
}
