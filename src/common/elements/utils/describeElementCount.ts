import { pluralise } from '../../utils/stringUtil.ts';
import { getElementDisplayName, getElementDisplayNamePlural } from '../elementRegistry.ts';
import type { ElementType } from '../elementTypes.ts';

/** "2 notes", "1 sketch". */
export function describeElementCount(type: ElementType, count: number) {
  const plural = count === 1 ? undefined : getElementDisplayNamePlural(type);
  return `${count} ${(plural ?? pluralise(getElementDisplayName(type) ?? 'item', count)).toLowerCase()}`;
}
