import { omit, partition, pick } from 'es-toolkit';
import { canBeAColumnChild } from '#common/columns/columnUtils.ts';
import { withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import { ELEMENT_FORCE_LOAD, ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { TYPE } from '#common/elements/utils/describeEdits.ts';
import { toCloneContent } from '#common/elements/utils/elementCopyUtils.ts';
import {
  getTrashId,
  isElementAttached,
  isElementInTrashSection,
  isElementOnCanvas,
  isLocationInList,
} from '#common/elements/utils/elementLocationUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isBoard, isClone, isColumn, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { losesMore } from '#common/elements/utils/handWork.ts';
import { isTypeHeld } from '#common/elements/utils/undoRules.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { badRequest, forbidden } from '../../http/refusals.ts';
import { anyFields, contentText, listOf, optional, record, text } from '../../parsers.ts';
import { passOnClones, passOnDeletedOriginalOf } from '../clones/detachClones.ts';
import { publishHasClones, refreshOriginalsOf } from '../clones/hasClones.ts';
import { isRemoved } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { MAX_FILED, requireAcceptable } from '../elementStore/limitReading.ts';
import { getVisibleAcl } from '../permissions/rights.ts';
import type { ActionContext, ActionHandler } from '../socket/actionHandler.ts';
import { createAudience, getHomeBoardIds, getVisibleLocation, relayToAudience } from './audience.ts';
import {
  findRemovable,
  findWithinReach,
  isShownPlace,
  requireBits,
  requireCloneable,
  toClientContent,
} from './elementChecks.ts';
import { parseContent, parseElementType, parseExpected, parseVersionStamp } from './elementParsers.ts';
import {
  createBoardAcl,
  getContainingBoardId,
  getOwnerId,
  getPlacesAtEnd,
  noteEdit,
  requireEndable,
  saveEdited,
} from './elementWrites.ts';
import { requireHandMade } from './longContents.ts';
import { getSince } from './overtaken.ts';
import { mayTakeAway } from './takingAway.ts';
import { getNextVersion } from './update.ts';

type Shape = Pick<StoredElement, 'elementType' | 'content' | 'meta'>;

/** Whoever may comment can take feedback to any board, so it must not hold what they could not put there. */
function requireNoStowaways({ elements }: ActionContext, id: string, elementType: ElementType) {
  const isFeedback = (subject: StoredElement | ElementType) =>
    getRequiredSavePermission(subject) === ACCESS_BITS.FEEDBACK;
  // Ends at the first that is none: a board can hold any number.
  const holdsOnlyFeedback = (parentId: string): boolean =>
    elements
      .getChildren(parentId)
      .every((each) => isDeleted(each) || (isFeedback(each) && holdsOnlyFeedback(each._id)));
  if (isFeedback(elementType) && !holdsOnlyFeedback(id)) {
    throw badRequest('An element of that type cannot hold these contents.');
  }
}

function findRetypable(context: ActionContext, id: string, elementType: ElementType) {
  const element = findRemovable(context, id);
  requireBits(context, id, getRequiredSavePermission(elementType));
  context.countContents(id);
  if (isBoard(element) && !isBoard(elementType))
    requireAcceptable(context.elements.countOffBoards(id, true) <= MAX_FILED);
  requireNoStowaways(context, id, elementType);
  if (!mayTakeAway(context, element)) throw forbidden();
  return isDeleted(element) ? undefined : element;
}

function getAclAfter(context: ActionContext, element: StoredElement, elementType: ElementType) {
  const { elements } = context;
  const parentId = element.location?.parentId ?? element._id;
  if (isBoard(elementType)) return isBoard(element) ? element.acl : createBoardAcl(elements, parentId);

  requireEndable(context, element);
  // A board that ends takes its owner's entry with it.
  if (getOwnerId(elements, element._id) !== getOwnerId(elements, parentId))
    requireBits(context, element._id, ACCESS_BITS.OWNER);
  return undefined;
}

const getFormerPlace = ({ location }: StoredElement) =>
  location && isLocationInList(location) ? location.position?.formerPlace : undefined;

/**
 * What lies in the element goes where the new type shows it. Places on the canvas of a board that becomes a list are kept
 * for the case that it becomes a board again. Answers whether anything has moved.
 */
function showIn({ elements }: ActionContext, parent: StoredElement, children: StoredElement[]) {
  const [returning, others] = partition(children, (child) => isBoard(parent) && !!getFormerPlace(child));
  for (const child of returning) {
    const place = getFormerPlace(child);
    elements.save({ ...child, location: place && { ...place, parentId: parent._id } });
  }

  const hidden = others.filter(({ location }) => location && !isShownPlace(parent, location));
  const places = hidden.length > 0 ? getPlacesAtEnd(elements, parent._id, hidden.length) : [];
  for (const [index, child] of hidden.entries()) {
    const formerPlace = isElementOnCanvas(child) ? child.location : undefined;
    const { position, ...place } = places[index];
    elements.save({ ...child, location: { ...place, position: { ...position, formerPlace } } });
  }
  return returning.length + hidden.length > 0;
}

/** Only a board has a trash: what lies in that of one that ends goes into the one around it, and stays with the same people. */
function passOnTrash({ elements }: ActionContext, id: string, children: StoredElement[]) {
  const parentId = getTrashId(getContainingBoardId(elements, id));
  for (const { location, ...child } of children.filter(isElementInTrashSection))
    elements.save({ ...child, location: location && { ...location, parentId } });
}

/** Every change of type passes here, so that none is a way round the rules for clones and boards. */
function retype(context: ActionContext, element: StoredElement, shape: Shape) {
  const { _id: id } = element;
  const originalId = shape.content?.linkTo;
  if (isClone(shape.elementType)) {
    if (isClone(element) && element.content?.linkTo !== originalId) throw badRequest('A clone keeps its original.');
    if (!isClone(element)) {
      requireCloneable(context, id, originalId);
      // By a chain of clones, others would go on reading an original that is closed to them.
      if (!passOnClones(context, id, originalId ?? '')) throw badRequest('That element has clones of its own.');
    }
  }

  // Whoever turns an element into a clone vouches for it: the element may be the work of somebody else.
  const vouchedBy = isClone(shape.elementType) && !isClone(element) ? context.session.userId : element.meta?.vouchedBy;
  const meta = { ...element.meta, ...shape.meta, vouchedBy };
  const acl = getAclAfter(context, element, shape.elementType);
  const retyped = saveEdited(context, { ...element, ...shape, meta, acl });
  noteEdit(context, { id, fields: [TYPE], isWork: false });
  refreshOriginalsOf(context, [element, retyped]);
  passOnDeletedOriginalOf(context, retyped);
  const children = context.elements.getChildren(id).filter((child) => !isDeleted(child));
  if (isBoard(element) && !isBoard(retyped)) passOnTrash(context, id, children);
  const hasMovedChildren = showIn(context, retyped, children);
  // Windows hold no contents of a board that was never open in them.
  if (isBoard(element) && !isBoard(retyped) && children.length > 0) {
    const boardId = getContainingBoardId(context.elements, id);
    context.publish([boardId], { type: ELEMENT_FORCE_LOAD, id: boardId });
  }
  if (isBoard(retyped) && hasMovedChildren)
    context.publish(getHomeBoardIds(context.elements, id), { type: ELEMENT_FORCE_LOAD, id });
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
  textBases: optional(anyFields),
  knownWork: optional(listOf(contentText)),
  expected: parseExpected,
});

function mayShow(type: ElementType, child: StoredElement) {
  if (isElementAttached(child) || isBoard(type)) return true;
  return isColumn(type) ? canBeAColumnChild(child) : isContainerType(type) && !isBoard(child);
}

const showsContents = ({ elements }: ActionContext, id: string, type: ElementType) =>
  elements.getChildren(id).every((child) => isDeleted(child) || isElementInTrashSection(child) || mayShow(type, child));

/** Whether somebody has put something into the element that would be lost with its type. */
function isOvertaken(
  context: ActionContext,
  element: StoredElement,
  retyped: Shape,
  { elementType, changes, knownWork, expected }: ReturnType<typeof parseSetType>,
) {
  const { editLog, elements, maker, presence, session } = context;
  const { _id: id } = element;
  if (losesMore(element, retyped, knownWork)) return true;

  if (!showsContents(context, id, elementType)) return true;
  if (!expected) return false;

  const hasOthers = () =>
    presence.getViewerIds(id).some((userId) => userId !== session.userId) ||
    (!!maker && editLog.getWorkSince(id, maker).length > 0);
  const since = { written: getSince(context, id).written, hasOthers };
  return isRemoved(elements, id) || !isTypeHeld(element, { elementType, changes, expected }, since);
}

export const handleSetType: ActionHandler = (action, context) => {
  const request = parseSetType(action);
  const { id, elementType, textBases } = request;
  const element = findWithinReach(context, id, !!request.expected, () => findRetypable(context, id, elementType));
  if (!element) return undefined;

  const sent = toClientContent(context, id, omit(request.changes, ['reactions']));
  const changes = context.limitTime(() =>
    withMergedTexts(sent, textBases, (key) => element.content?.[key], { isReplay: !!request.expected }),
  );
  requireHandMade(elementType, changes, element.content);
  const meta = { ...element.meta, ...getNextVersion(element, changes, request.meta) };
  const retyped = { elementType, content: { ...element.content, ...changes }, meta };
  if (isOvertaken(context, element, retyped, request)) {
    if (context.withhold) context.withhold(id);
    else context.noteLeftOut(id, true);
    return undefined;
  }
  retype(context, element, retyped);

  return relayToAudience(context.elements, id, (receiver) => ({
    id,
    elementType,
    changes,
    location: getVisibleLocation(receiver, element),
  }));
};

const parseConversion = record({ id: text, originalElementId: text, knownWork: optional(listOf(contentText)) });

export const handleConvertToClone: ActionHandler = (action, context) => {
  const { id, originalElementId, knownWork } = parseConversion(action);
  const element = findRetypable(context, id, ElementType.CLONE_TYPE);
  if (!element) return undefined;
  const clone = { elementType: ElementType.CLONE_TYPE, content: toCloneContent(element.content, originalElementId) };
  if (!isClone(element)) requireCloneable(context, id, originalElementId);
  const hasClones = context.elements.getCloneBoards(id).length > 0;
  const isLosing = losesMore(element, clone, knownWork) || !showsContents(context, id, clone.elementType);
  if (isLosing || (hasClones && !context.maker?.isReplay)) {
    context.noteLeftOut(id, true);
    return undefined;
  }

  retype(context, element, clone);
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
    ...toClientContent(context, id, omit(revert.clonedElementOriginalContent, ['reactions'])),
    // Only a copy that was like its original can have become a clone by hand.
    ...pick(elements.get(originalElementId)?.content ?? {}, ['reactions']),
    ...(elements.getCloneBoards(id).length > 0 && { hasClones: true }),
  };
  requireHandMade(elementType, content);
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
