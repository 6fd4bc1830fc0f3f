import { omit } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import { getKeysWith } from '#common/elements/contentFields.ts';
import type { ContentKey, ElementContent, ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import {
  getBoardIdFromTrashId,
  isLocationInList,
  isLocationInTrash,
  isLocationOnCanvas,
  isTrashId,
  withFormerPlace,
} from '#common/elements/utils/elementLocationUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAlias, isBoard, isClone, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import { AppError, isAppError } from '#common/error/AppError.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { isEditorByName } from '#common/permissions/permissionResolver.ts';
import { canSave, hasPermission } from '#common/permissions/permissionUtil.ts';
import { UNKNOWN_ELEMENT } from '#common/utils/socket/socketConstants.ts';
import { badRequest, forbidden } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { getPath, MAX_DEPTH } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import { requirePermission, resolveUpToOthersTrash } from '../permissions/rights.ts';
import type { PresenceRegistry } from '../presence/presenceRegistry.ts';
import type { ActionContext } from '../socket/actionHandler.ts';
import { withOriginInBounds, withPlaceInBounds } from './contentRoom.ts';
import { couldEdit } from './deletedContents.ts';
import { getEndOfList } from './elementWrites.ts';

/** What changing elements takes, over the socket or by a route. */
export type ChangeContext = Pick<
  ActionContext,
  | 'db'
  | 'elements'
  | 'boardRoom'
  | 'comments'
  | 'chores'
  | 'users'
  | 'experiments'
  | 'ids'
  | 'history'
  | 'permissions'
  | 'session'
  | 'editLog'
  | 'maker'
  | 'isSilent'
  | 'holder'
  | 'publish'
  | 'report'
  | 'noteLeftOut'
  | 'countContents'
> & { presence: Pick<PresenceRegistry, 'getViewerIds'> };

/** The context of a change for which no window has asked by an action: none learns what was left out of it. */
export const toChangeContext = (
  call: UserCall,
  publish = call.publisher.publish,
): UserCall & Pick<ChangeContext, 'presence' | 'publish' | 'report' | 'noteLeftOut' | 'countContents'> => ({
  ...call,
  presence: call.publisher,
  publish,
  report() {},
  noteLeftOut() {},
  countContents() {},
});

const PUBLICATION_CONTENT_KEYS = getKeysWith('setBy', 'PUBLISHING');
const SERVICE_CONTENT_KEYS = [...PUBLICATION_CONTENT_KEYS, ...getKeysWith('setBy', 'SERVICE')];
const LINK_SETTING_KEYS = getKeysWith('setBy', 'EDITORS_BY_NAME');
/** What a board has of its link, and gets back with an undo of its deletion. */
export const SHARING_CONTENT_KEYS = [...PUBLICATION_CONTENT_KEYS, ...LINK_SETTING_KEYS];
const TEMPLATE_CONTENT_KEYS = getKeysWith('setBy', 'TEMPLATE_MAKERS');

/** Deleted elements are found too. */
export function findElement(elements: ElementStore, id: ElementId): StoredElement {
  const element = elements.get(id);
  if (!element) throw new AppError({ status: UNKNOWN_ELEMENT, message: 'That element has not been saved yet.' });
  return element;
}

export const requireBits = ({ elements, holder }: ChangeContext, id: ElementId, bits: number) =>
  requirePermission(elements, holder, id, bits);

/** For what takes an element out of its place. Who may edit a board has no say over the board that it stands on. */
export function requireRemovable(context: ChangeContext, { _id, elementType, location }: StoredElement) {
  if (!location) throw forbidden();
  requireBits(context, _id, getRequiredSavePermission(elementType));
  requireBits(context, location.parentId, getRequiredSavePermission(elementType));
}

/**
 * Whether somebody else has thrown the element away, or what it lies in, from a board that the sender only edits by its
 * link. Taken out of the trash, or put there anew, it would be open to them again.
 */
export function isThrownAwayByOthers(
  { elements, holder }: ChangeContext,
  { _id, elementType, location }: StoredElement,
) {
  const isHeld = (id: ElementId) =>
    hasPermission(getRequiredSavePermission(elementType), resolveUpToOthersTrash(elements.get, id, holder));
  return !isHeld(_id) || (!!location && !isHeld(location.parentId));
}

export function findRemovable(context: ChangeContext, id: ElementId) {
  const element = findElement(context.elements, id);
  requireRemovable(context, element);
  return element;
}

/**
 * Finds what an undo is to change, with the rights that this takes. What others have taken out of its sender's reach is
 * left out, whatever has become of it there: refused, it would fail with all that can still be undone.
 */
export function findWithinReach<Found>(context: ChangeContext, id: ElementId, isReplay: boolean, find: () => Found) {
  try {
    return find();
  } catch (error) {
    if (!isReplay || !isAppError(error) || error.status !== 403) throw error;
    context.noteLeftOut(id, true);
    return undefined;
  }
}

/**
 * What lies on a board stands in a list once that has become a column: anywhere else, no view would draw it. A window that
 * does not hold the list leaves the score to the service.
 */
export function isShownPlace(parent: StoredElement, location: ElementLocation) {
  const isOnHiddenCanvas = isLocationOnCanvas(location) && !isBoard(parent);
  const isUnscored = isLocationInList(location) && location.position?.score === undefined;
  return !isOnHiddenCanvas && !isUnscored;
}

export const toShownPlace = (elements: ElementStore, parent: StoredElement, location: ElementLocation) =>
  isShownPlace(parent, location) ? location : getEndOfList(elements, parent._id);

function mayHold(parent: StoredElement, type: ElementType, { parentId, section }: ElementLocation) {
  if (isDeleted(parent) || isTrashId(parentId) !== (section === BoardSection.TRASH)) return false;
  // What is dropped on an alias goes into its board. Under the alias itself nobody would find it again.
  if (section !== BoardSection.ATTACHED) return isContainerType(parent) && !isAlias(parent);
  // An attached element goes wherever its host goes, and a host may be moved by whoever may comment.
  return getRequiredSavePermission(type) === ACCESS_BITS.FEEDBACK;
}

/** Every right is looked up as far as the root, so nothing may lie too deep. Answers the path. */
export function requireRoomInside(elements: ElementStore, parent: StoredElement, contentsOf: ElementId) {
  const path = getPath(elements, parent._id);
  if (path.length + elements.getHeight(contentsOf, MAX_DEPTH) > MAX_DEPTH)
    throw badRequest('Too many boards would lie one inside the other.');
  return path;
}

/** Checks that the sender may put the element there, and answers the location to store. */
export function requirePlace(
  context: ChangeContext,
  element: Pick<StoredElement, '_id' | 'elementType' | 'location'>,
  requested: ElementLocation,
): ElementLocation {
  const { _id, elementType, location: formerPlace } = element;
  const parent = findElement(context.elements, getBoardIdFromTrashId(requested.parentId));
  const shown = toShownPlace(context.elements, parent, requested);
  const location = withPlaceInBounds(shown);
  if (location !== shown) context.noteLeftOut(_id);
  requireBits(context, parent._id, getRequiredSavePermission(elementType));
  if (!mayHold(parent, elementType, location)) throw badRequest('The element cannot be put there.');
  const isElsewhere = location.parentId !== formerPlace?.parentId;
  if (isElsewhere && requireRoomInside(context.elements, parent, _id).includes(_id))
    throw badRequest('An element cannot be put inside itself.');
  if (!isLocationInTrash(location)) return location;

  const addedDate = location.position?.addedDate ?? Date.now();
  const position = { ...location.position, addedDate, addedBy: context.session.userId };
  return withFormerPlace({ ...location, position }, formerPlace);
}

/** A clone shows its original, and its edits change it: making one takes the right to do both. */
export function requireCloneable(context: ChangeContext, cloneId: ElementId, originalId: ElementId | null | undefined) {
  if (!originalId || originalId === cloneId) throw badRequest('A clone needs an original.');
  const original = findElement(context.elements, originalId);
  const mayEdit = isDeleted(original)
    ? couldEdit(context, originalId)
    : canSave(resolveUpToOthersTrash(context.elements.get, originalId, context.holder));
  if (!mayEdit) throw forbidden();
  // A deleted original passes its content on, unless that has been erased.
  const isErased = isDeleted(original) && !original.content;
  if (isClone(original) || isErased) throw badRequest('That element cannot be cloned.');
}

/** The content without the keys that the sender has no say over. Takes the element, or for a new one its place. */
export function toClientContent(
  { elements, users, experiments, session }: ChangeContext,
  id: ElementId,
  content: ElementContent,
): ElementContent {
  const holds = (keys: readonly ContentKey[]) => keys.some((key) => key in content);
  const mayMakeTemplates =
    holds(TEMPLATE_CONTENT_KEYS) && experiments.isOnFor(users.get(session.userId), ExperimentId.publicTemplateCreation);
  const maySetLink = holds(LINK_SETTING_KEYS) && isEditorByName(elements.get, id, session.userId);
  return omit(withOriginInBounds(content), [
    ...SERVICE_CONTENT_KEYS,
    ...(mayMakeTemplates ? [] : TEMPLATE_CONTENT_KEYS),
    ...(maySetLink ? [] : LINK_SETTING_KEYS),
  ]);
}
