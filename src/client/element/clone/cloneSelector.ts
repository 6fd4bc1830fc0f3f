import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getHasClones, getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isClone, isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getElement, getElements } from '../selectors/elementSelector.ts';

/** The original of a clone. Nothing while the store does not hold it, or holds only a placeholder. */
export function getOriginalElement(state: RootState, clone: MaybeElement) {
  const original = getElement(getElements(state), getLinkTo(clone));
  return isSkeleton(original) ? undefined : original;
}

/** Whether the element is a clone, stored or as it is drawn, or an original that has some. */
export const hasOtherInstances = (element: MaybeElement) =>
  isClone(element) || !!prop('isClone', element) || !!getHasClones(element);
