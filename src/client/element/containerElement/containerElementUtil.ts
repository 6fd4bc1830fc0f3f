import type { ElementCountMap } from '#common/elements/elementCountsUtils.ts';
import { isBoardLike, isContentElement, isDocument, isFile } from '#common/elements/utils/elementTypeUtils.ts';
import { pluralise } from '#common/utils/stringUtil.ts';

const CHILD_TYPE_ARRAY = ['board', 'card', 'file', 'document'] as const;

type ChildType = (typeof CHILD_TYPE_ARRAY)[number];
export type ChildrenTypes = Partial<Record<ChildType, number>>;

function getChildType(elementType: string): ChildType {
  if (isBoardLike(elementType)) return 'board';
  if (isDocument(elementType)) return 'document';
  return isFile(elementType) ? 'file' : 'card';
}

export function mapElementCountsToChildCounts(counts: ElementCountMap): ChildrenTypes {
  const childCounts = { board: 0, card: 0, file: 0, document: 0 };
  for (const [elementType, count] of Object.entries(counts)) {
    if (isBoardLike(elementType) || isContentElement(elementType)) childCounts[getChildType(elementType)] += count;
  }
  return childCounts;
}

/** Gives a text such as "2 boards, 5 cards". */
export function getChildrenDescription(childrenTypes: ChildrenTypes | undefined, isDuplicating = false) {
  if (!childrenTypes) return '';

  const heldTypes = CHILD_TYPE_ARRAY.filter((type) => childrenTypes[type]);
  if (heldTypes.length === 0) return isDuplicating ? 'Duplicating...' : '0 cards';

  const describe = (type: ChildType) => {
    const count = childrenTypes[type] ?? 0;
    return `${count} ${pluralise(type === 'document' && heldTypes.length > 2 ? 'doc' : type, count)}`;
  };
  return heldTypes.map(describe).join(', ');
}
