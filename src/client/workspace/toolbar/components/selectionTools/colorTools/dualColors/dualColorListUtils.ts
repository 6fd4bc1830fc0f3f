import { COLORS_PER_ROW } from '#client/components/colors/popup/colorPopupConstants.ts';
import { getIsLightColor, isColorAccessible, mixColorsForOverlayEffect } from '#common/colors/coreColorUtil.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getBackground, getColor, getSecondaryColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isCard } from '#common/elements/utils/elementTypeUtils.ts';
import { removeDuplicateObjects } from '#common/utils/collectionUtils.ts';

/** A ground and what stands on it: a note's paper and text, a board's tile and icon. */
type DualColor = { primary: string; secondary: string };

export const MAX_DUAL_COLORS = 2 * COLORS_PER_ROW;

export const elementAllowsDualColors = (element: MaybeElement) => isBoardLike(element) || isCard(element);

function getElementDualColor(element: MaybeElement): DualColor | undefined {
  const primary = isCard(element) ? getBackground(element)?.color : getColor(element);
  const secondary = getSecondaryColor(element);
  return typeof primary === 'string' && typeof secondary === 'string' ? { primary, secondary } : undefined;
}

/** Another colour of the list that can be read on `primary`, else a far tint or shade of it. */
const getPartner = (primary: string, colors: readonly string[]) =>
  colors.find((color) => isColorAccessible(primary, color)) ??
  mixColorsForOverlayEffect(primary, getIsLightColor(primary) ? '#000000' : '#ffffff', 0.85);

const getDualColorsFromColors = (colors: readonly string[]): DualColor[] =>
  colors.map((primary) => ({ primary, secondary: getPartner(primary, colors) }));

/** Pairs made from the colours, then those that the elements wear, which stay when the list is too long. */
export function getDualColorList(colors: readonly string[], elements: readonly MaybeElement[]): DualColor[] {
  const used = elements.filter(elementAllowsDualColors).flatMap((element) => getElementDualColor(element) ?? []);
  return removeDuplicateObjects([...getDualColorsFromColors(colors), ...used]).slice(-MAX_DUAL_COLORS);
}
