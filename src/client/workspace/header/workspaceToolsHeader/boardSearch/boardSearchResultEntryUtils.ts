import { truncate } from 'es-toolkit/compat';
import { isIconName } from '#client/components/icons/iconSets.ts';
import type { BoardSearchResult } from '#common/api/searchApi.ts';
import { ElementType } from '#common/elements/elementTypes.ts';

const MAX_PATH_LENGTH = 50;

export function getBoardSearchResultInnerHitIconName(elementType: ElementType, isSelected = false) {
  const pictured = elementType === ElementType.ANNOTATION_TYPE ? ElementType.SKETCH_TYPE : elementType;
  const suffix = isSelected ? '-selected' : '';
  const name = `element-mini-${pictured.toLowerCase().replace('_', '-')}${suffix}`;
  return isIconName(name) ? name : (`element-mini-card${suffix}` as const);
}

/** The hits without that of the board's own title. */
export const getHitsOnBoard = ({ _id, innerHits }: BoardSearchResult) => innerHits.filter((hit) => hit._id !== _id);

/** The element at which a result opens its board, if any. */
export const getShownIds = (result: BoardSearchResult) =>
  getHitsOnBoard(result)
    .slice(0, 1)
    .map(({ _id }) => _id);

/** Takes the boards nearest first and reads from the top down; what does not fit is cut off the top. */
export function getBoardSearchResultEntryBreadcrumbs(
  [nearest, ...above]: BoardSearchResult['ancestors'],
  maxLength = MAX_PATH_LENGTH,
) {
  if (!nearest) return '';
  const parts = [truncate(nearest.title, { length: maxLength, separator: ' ' })];
  for (const { title } of above) {
    const fits = parts.join(' / ').length + title.length <= maxLength;
    parts.unshift(fits ? title : '...');
    if (!fits) break;
  }
  return parts.join(' / ');
}
