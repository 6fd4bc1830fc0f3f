import type { ElementDuplication } from '#common/api/elementsApi.ts';
import type {
  ElementConvertToCloneAction,
  ElementConvertToCloneRevertAction,
} from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CONVERT_TO_CLONE, ELEMENT_CONVERT_TO_CLONE_REVERT } from '#common/elements/elementConstants.ts';
import type { ElementLocation, ImQVElementMap } from '#common/elements/elementModel.ts';
import { toDuplicateContent } from '#common/elements/utils/elementCopyUtils.ts';
import {
  getContent,
  getElementType,
  getHasClones,
  getLinkTo,
  getLocation,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias, isClone, isCommentThread, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { canRead, canSave } from '#common/permissions/permissionUtil.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getOriginalElement } from '../clone/cloneSelector.ts';
import { getRenderedCloneElement } from '../clone/renderedClone.ts';
import { freeEdgesOfCopy, getEdgesAtDescendants, reserveJoinedDescendants, toCopyIds } from '../line/copiedLines.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { type ChangeOptions, getChangeFlags } from './changeFlags.ts';
import { createElements } from './elementCreateActions.ts';
import { reserveElementIds } from './elementIdActions.ts';
import { resolveLocations } from './elementMoveActions.ts';

export type CopyRequest = { originalElementId: string; newElementLocation: ElementLocation; newElementId?: string };

/** Whether a copy is complete only once the service has copied what lies inside: children or comments. */
export const hasContentsToDuplicate = ({ elementType }: ElementDuplication) =>
  isCommentThread(elementType) || (isContainerType(elementType) && !isAlias(elementType));

/** A clone is a right to change its original. Whoever lacks that right copies what the clone shows. */
export function getCopySource(state: RootState, id: string) {
  const element = getElements(state).get(id);
  const original = isClone(element) && getOriginalElement(state, element);
  if (!element || !original) return element;

  // An original on a closed board comes without its place. On a board that is merely not loaded, the service judges.
  const permissions = getElementPermissions(state, { elementId: getLinkTo(element) });
  const isForeign = !getLocation(original) || (canRead(permissions) && !canSave(permissions));
  return isForeign ? getRenderedCloneElement(element, original).deleteIn(['content', 'linkTo']) : element;
}

/**
 * Copies the elements themselves, in one undo step, and answers one entry for each copy. A copy that exists already is
 * left as it is. The entries that pass `hasContentsToDuplicate` are still to be filled by `duplicateContents`.
 */
export const createDuplicates =
  (requests: CopyRequest[], transactionId?: number): AppThunk<ElementDuplication[]> =>
  (dispatch, getState) => {
    const state = getState();
    const stored = getElements(state);
    const getReservedId = dispatch(reserveElementIds(requests.length));
    const planned = requests.flatMap(({ originalElementId, newElementId, newElementLocation }, order) => {
      const elementType = getElementType(getCopySource(state, originalElementId));
      const id = newElementId ?? getReservedId(order);
      return elementType ? [{ id, originalElementId, elementType, location: newElementLocation }] : [];
    });
    const copies = dispatch(resolveLocations(planned));
    const originals = copies.flatMap(({ originalElementId }) => stored.get(originalElementId) ?? []);
    const descendants = dispatch(reserveJoinedDescendants(originals));
    const descendantIds = toCopyIds(descendants);
    const copyIds = new Map([...descendantIds, ...copies.map((copy) => [copy.originalElementId, copy.id] as const)]);

    const elements = copies
      .filter(({ id }) => !stored.has(id))
      .map(({ originalElementId, ...copy }) => ({
        ...copy,
        content: {
          ...toDuplicateContent(getContent(getCopySource(state, originalElementId)) ?? {}, copyIds),
          ...freeEdgesOfCopy(stored, originalElementId, { copyIds, parentId: copy.location.parentId }),
          ...getEdgesAtDescendants(stored, originalElementId, descendantIds),
        },
      }));
    dispatch(createElements({ elements, transactionId }));

    return copies.map(({ id, location, ...copy }) => ({
      ...copy,
      newElementId: id,
      newElementLocation: location,
      descendants: descendants.get(copy.originalElementId),
    }));
  };

type Conversion = { id: string; originalElementId: string };

export const convertToClone = ({
  id,
  originalElementId,
  knownWork,
  ...options
}: ChangeOptions & Conversion & { knownWork?: string[] }): ElementConvertToCloneAction => ({
  type: ELEMENT_CONVERT_TO_CLONE,
  id,
  originalElementId,
  knownWork,
  ...getChangeFlags(options),
});

/** The action that takes a conversion back, made from the elements as they are before it. */
export function revertConvertToClone(
  elements: ImQVElementMap,
  { id, originalElementId, sync }: Conversion & { sync?: boolean },
): ElementConvertToCloneRevertAction | undefined {
  const clonedElementOriginalType = getElementType(elements.get(id));
  if (!clonedElementOriginalType) return undefined;

  return {
    type: ELEMENT_CONVERT_TO_CLONE_REVERT,
    clonedElementId: id,
    clonedElementOriginalType,
    clonedElementOriginalContent: getContent(elements.get(id)),
    originalElementId,
    originalElementHasClones: Boolean(getHasClones(elements.get(originalElementId))),
    ...getChangeFlags({ sync }),
  };
}
