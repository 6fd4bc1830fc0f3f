import { omit } from 'es-toolkit';
import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { toDuplicateContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import { canSave, isBlocked } from '#common/permissions/permissionUtil.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import type { ChangeContext } from '../elementChanges/elementChecks.ts';
import { getContainingBoardId, getDescendants, getOwnerId } from '../elementChanges/elementWrites.ts';
import { type ElementStore, parseElement, type StoredElement } from '../elementStore/elementStore.ts';
import { getPermission } from '../permissions/rights.ts';
import { refreshHasClones } from './hasClones.ts';

/** What a clone shows, as an element of its own. */
export const toPlainCopy = (clone: StoredElement, original: StoredElement) => ({
  elementType: original.elementType,
  content: { ...original.content, ...omit(clone.content ?? {}, ['linkTo']) },
});

/** Whether the owner of the clone's board may change the original, or else its maker, unless that owner was removed. */
function isVouchedFor(elements: ElementStore, clone: StoredElement, originalId: ElementId) {
  const getValue = (userId?: string) => getPermission(elements, { userId }, originalId);
  const ownersValue = getValue(getOwnerId(elements, clone._id));
  return canSave(ownersValue) || (!isBlocked(ownersValue) && canSave(getValue(clone.meta?.creator)));
}

function detach(elements: ElementStore, clone: StoredElement, original: StoredElement) {
  const { elementType, content } = toPlainCopy(clone, original);
  const meta = { ...clone.meta, versionId: createServerVersionId(clone.meta?.versionId) };
  elements.save({ ...clone, elementType, content: toDuplicateContent(content, new Map()), meta });
}

/**
 * A clone is a way to read and change its original, and would stay one for somebody who has lost the element or what
 * lies in it. Theirs become plain copies; deleted ones too, which an undo could bring back.
 */
export function detachUnvouchedClones(context: Pick<ChangeContext, 'elements' | 'publish'>, elementId: ElementId) {
  const { elements, publish } = context;
  const pairs = [elements.get(elementId) ?? [], getDescendants(elements, elementId)].flat().flatMap((original) =>
    elements
      .getRowsLinkingTo(original._id)
      .map(parseElement)
      .filter((clone) => isClone(clone) && !isVouchedFor(elements, clone, original._id))
      .map((clone) => ({ clone, original })),
  );

  for (const { clone, original } of pairs) detach(elements, clone, original);
  for (const { original } of pairs) refreshHasClones(context, original._id);
  for (const id of new Set(pairs.map(({ clone }) => getContainingBoardId(elements, clone._id)))) {
    publish([id], { type: ELEMENT_FORCE_LOAD, id });
  }
}

export const detachClonesOfFormerEditors = ({ db, elements, publisher }: ServiceContext, boardId: ElementId) =>
  db.transaction(() => detachUnvouchedClones({ elements, publish: publisher.publish }, boardId));
