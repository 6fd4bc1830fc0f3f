import { ELEMENT_FORCE_LOAD, ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { toCloneContent } from '#common/elements/utils/elementCopyUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { badRequest } from '../../http/refusals.ts';
import { record, text } from '../../parsers.ts';
import { getCloneRows } from '../clones/cloneRows.ts';
import { passOnDeletedOriginalOf } from '../clones/detachClones.ts';
import { publishHasClones, refreshOriginalsOf } from '../clones/hasClones.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementStore.ts';
import { getVisibleAcl } from '../permissions/rights.ts';
import type { ActionContext, ActionHandler } from '../socket/actionHandler.ts';
import { createAudience, getVisibleLocation, relayToAudience } from './audience.ts';
import { findElement, requireBits, requireCloneable, requireRemovable, toClientContent } from './elementChecks.ts';
import { parseContent, parseElementType, parseVersionStamp } from './elementParsers.ts';
import { createBoardAcl, getContainingBoardId, getDescendants, getOwnerId, saveEdited } from './elementWrites.ts';
import { getNextVersion } from './update.ts';

type Shape = Pick<StoredElement, 'elementType' | 'content' | 'meta'>;

function findRetypable(context: ActionContext, id: string, elementType: ElementType) {
  const element = findElement(context.elements, id);
  requireRemovable(context, element);
  requireBits(context, id, getRequiredSavePermission(elementType));
  return isDeleted(element) ? undefined : element;
}

function getAclAfter(context: ActionContext, element: StoredElement, elementType: ElementType) {
  const { elements } = context;
  const parentId = element.location?.parentId ?? element._id;
  if (isBoard(elementType)) return isBoard(element) ? element.acl : createBoardAcl(elements, parentId);

  // A board that ends takes its owner's entry with it.
  if (getOwnerId(elements, element._id) !== getOwnerId(elements, parentId))
    requireBits(context, element._id, ACCESS_BITS.OWNER);
  return undefined;
}

/** Whoever may comment can take feedback to any board, so it must not hold what they could not put there. */
function requireNoStowaways({ elements }: ActionContext, id: string, elementType: ElementType) {
  const isFeedback = (subject: StoredElement | ElementType) =>
    getRequiredSavePermission(subject) === ACCESS_BITS.FEEDBACK;
  if (isFeedback(elementType) && !getDescendants(elements, id).every(isFeedback)) {
    throw badRequest('An element of that type cannot hold these contents.');
  }
}

/** Every change of type passes here, so that none is a way round the rules for clones and boards. */
function retype(context: ActionContext, element: StoredElement, shape: Shape) {
  const { _id: id } = element;
  const originalId = shape.content?.linkTo;
  requireNoStowaways(context, id, shape.elementType);
  if (isClone(shape.elementType)) {
    if (isClone(element) && element.content?.linkTo !== originalId) throw badRequest('A clone keeps its original.');
    if (!isClone(element)) requireCloneable(context, id, originalId);
  }

  // The element may be the work of somebody else.
  const vouchedBy = isClone(shape.elementType) && !isClone(element) ? context.session.userId : element.meta?.vouchedBy;
  const meta = { ...element.meta, ...shape.meta, vouchedBy };
  const acl = getAclAfter(context, element, shape.elementType);
  const retyped = saveEdited(context, { ...element, ...shape, meta, acl });
  refreshOriginalsOf(context, [element, retyped]);
  passOnDeletedOriginalOf(context, retyped);
  // Windows hold no contents of a board that was never open in them.
  if (isBoard(element) && !isBoard(retyped) && !context.elements.getChildren(id).every(isDeleted)) {
    const boardId = getContainingBoardId(context.elements, id);
    context.publish([boardId], { type: ELEMENT_FORCE_LOAD, id: boardId });
  }
  if (!isBoard(retyped) || isBoard(element)) return;

  const findBoardId = createAudience(context.elements, id);
  context.announce((receiver) => {
    if (!receiver.isSender && !findBoardId(receiver)) return undefined;
    return { type: ELEMENT_UPDATE_ACL, id, acl: getVisibleAcl(receiver.getReader(), retyped), timestamp: Date.now() };
  });
}

const parseSetType = record({
  id: text,
  elementType: parseElementType,
  changes: parseContent,
  meta: parseVersionStamp,
});

export const handleSetType: ActionHandler = (action, context) => {
  const { id, elementType, ...request } = parseSetType(action);
  const element = findRetypable(context, id, elementType);
  if (!element) return undefined;

  const changes = toClientContent(context, request.changes);
  const meta = { ...element.meta, ...getNextVersion(element, changes, request.meta) };
  retype(context, element, { elementType, content: { ...element.content, ...changes }, meta });

  return relayToAudience(context.elements, id, (receiver) => ({
    id,
    elementType,
    changes,
    location: getVisibleLocation(receiver, element),
  }));
};

const parseConversion = record({ id: text, originalElementId: text });

export const handleConvertToClone: ActionHandler = (action, context) => {
  const { id, originalElementId } = parseConversion(action);
  const element = findRetypable(context, id, ElementType.CLONE_TYPE);
  if (!element) return undefined;

  retype(context, element, {
    elementType: ElementType.CLONE_TYPE,
    content: toCloneContent(element.content, originalElementId),
  });
  return relayToAudience(context.elements, id, () => ({ id, originalElementId }));
};

const parseRevert = record({
  clonedElementId: text,
  clonedElementOriginalType: parseElementType,
  clonedElementOriginalContent: parseContent,
});

export const handleRevertConvertToClone: ActionHandler = (action, context) => {
  const { elements } = context;
  const revert = parseRevert(action);
  const { clonedElementId: id, clonedElementOriginalType: elementType } = revert;
  const clone = findRetypable(context, id, elementType);
  const originalElementId = clone?.content?.linkTo;
  if (!clone || !isClone(clone) || !originalElementId) return undefined;

  const content = {
    ...toClientContent(context, revert.clonedElementOriginalContent),
    ...(getCloneRows(elements, id).length > 0 && { hasClones: true }),
  };
  retype(context, clone, { elementType, content });

  // The sender has put back the value from before the conversion, which other clones may have overtaken.
  const originalElementHasClones = Boolean(elements.get(originalElementId)?.content?.hasClones);
  if (originalElementHasClones && !action.originalElementHasClones) publishHasClones(context, originalElementId);

  return relayToAudience(elements, id, () => ({
    ...revert,
    clonedElementOriginalContent: content,
    originalElementId,
    originalElementHasClones,
  }));
};
