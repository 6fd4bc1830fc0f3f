import { isEqual, isUndefined, omit, omitBy, pick } from 'es-toolkit';
import { ELEMENT_FORCE_LOAD, ELEMENT_MOVE_MULTI, ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import type { ElementLocation, ElementMeta } from '#common/elements/elementModel.ts';
import { PLACE, TYPE } from '#common/elements/utils/describeEdits.ts';
import { buildTrashLocation, getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLostInTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { isBoard, isClone, isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { isApplicationPlatform } from '#common/platform/applicationPlatformUtils.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { forbidden } from '../../http/refusals.ts';
import { contentText, flag, lenient, listOf, record, text } from '../../parsers.ts';
import { hasCloneInUse } from '../clones/cloneRows.ts';
import { passOnDeletedOriginalOf, passOnDeletedOriginals } from '../clones/detachClones.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import { isRemoved } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { NOT_DELETED } from '../elementStore/frame.ts';
import { MAX_FILED, requireAcceptable } from '../elementStore/limitReading.ts';
import { getVisibleAcl } from '../permissions/rights.ts';
import type { ActionContext, ActionHandler, Relay } from '../socket/actionHandler.ts';
import { getHomeBoardIds, getVisibleLocation, relayToAudience } from './audience.ts';
import { countDeletedWith, deleteWithContents, isUpToOthers, restoreContents } from './deletedContents.ts';
import {
  type ChangeContext,
  findRemovable,
  findWithinReach,
  isThrownAwayByOthers,
  requireCloneable,
  requirePlace,
  requireRemovable,
  SHARING_CONTENT_KEYS,
  toClientContent,
} from './elementChecks.ts';
import { parseContent, parseElementType, parseLocation, requireElementId } from './elementParsers.ts';
import { getContainingBoardId, noteEdit, saveEdited, saveNew } from './elementWrites.ts';
import { isKnownWhole } from './knownContents.ts';
import { requireHandMade } from './longContents.ts';
import { handleMove } from './move.ts';
import { recall } from './recall.ts';
import { mayTakeAway } from './takingAway.ts';

const parseCreate = record({
  id: text,
  elementType: parseElementType,
  location: parseLocation,
  content: parseContent,
  meta: lenient(record({ platform: lenient(text), versionId: lenient(text), safeToDelete: lenient(flag) })),
  creationSource: lenient(text),
  isReturn: lenient(flag),
});

/** An undo brings back only what its own user has deleted: others may have come to the board since. */
const isOwnDeletion = ({ session }: ChangeContext, { meta }: StoredElement) => meta?.modifiedBy === session.userId;

/** The id must be free and the sender's to give, or that of an element which the sender has deleted. */
export function requireFreeId(context: ChangeContext, id: string) {
  const former = context.elements.get(id);
  if (!former) {
    requireElementId(id);
    return context.ids.requireOwnId(id, context.session.userId);
  }
  requireRemovable(context, former);
  if (!isDeleted(former) || !isOwnDeletion(context, former)) throw forbidden();
}

/** Whether an undo can no longer bring the element back: somebody else has deleted it, or what it lay in. */
function isOutOfReach(context: ChangeContext, former: StoredElement, { parentId }: ElementLocation) {
  const formerParentId = getBoardIdFromTrashId(former.location?.parentId ?? '');
  const isElsewhere = formerParentId !== getBoardIdFromTrashId(parentId);
  return isElsewhere || !isOwnDeletion(context, former) || context.elements.getRow(formerParentId)?.state === 'DELETED';
}

function getStartContent(
  context: ActionContext,
  { id, elementType, location, content }: ReturnType<typeof parseCreate>,
  former: StoredElement | undefined,
) {
  return {
    ...toClientContent(context, former ? id : location.parentId, content),
    ...(isCommentThread(elementType) && { threadId: id }),
    ...(hasCloneInUse(context.elements, id) && { hasClones: true }),
  };
}

const isSameClone = (former: StoredElement | undefined, originalId: unknown) =>
  isClone(former) && former?.content?.linkTo === originalId;

/** An undo makes a deleted element anew: it gets back who it was shared with, who has reacted to it, and what lay in it. */
function revive(
  context: ActionContext,
  former: StoredElement,
  { location, content }: StoredElement,
  meta?: ElementMeta,
) {
  const { _id: id, elementType } = former;
  requireAcceptable(countDeletedWith(context, id) <= MAX_FILED);
  const element = saveEdited(context, {
    ...former,
    location,
    content: {
      ...pick(former.content ?? {}, [...SHARING_CONTENT_KEYS, 'reactions']),
      ...(former.content ? omit(content ?? {}, ['reactions']) : content),
    },
    meta: { ...former.meta, ...omitBy(meta ?? {}, isUndefined) },
  });

  const contents = restoreContents(context, id);
  refreshOriginalsOf(context, contents);
  if (contents.length > 0) {
    const boardId = isBoard(elementType) ? id : getContainingBoardId(context.elements, id);
    const channels = [getPersonalUserChannel(context.session.userId), ...getHomeBoardIds(context.elements, id)];
    context.publish(channels, { type: ELEMENT_FORCE_LOAD, id: boardId });
  }
  return element;
}

/** The relay of an action that has turned into one of another type. */
const relayAs =
  (type: string, relay: Relay | undefined): Relay =>
  (receiver) => {
    const fields = relay?.(receiver);
    return fields && { ...fields, type };
  };

/** Returns an element as it is stored: its deletion has spared it, since it held more than the sender knew. */
function returnStored(context: ActionContext, { _id: id }: StoredElement, location: ElementLocation) {
  context.noteLeftOut(id);
  if (context.elements.getRow(id)?.state !== 'TRASHED') return undefined;
  return relayAs(ELEMENT_MOVE_MULTI, handleMove({ moves: [{ id, location }] }, context));
}

export const handleCreate: ActionHandler = (action, context) => {
  const { elements, users, session } = context;
  const creation = parseCreate(action);
  const { id, elementType, creationSource } = creation;

  const former = elements.get(id);
  if (former) {
    const isStored = !isDeleted(former);
    if (isStored && !creation.isReturn && former.meta?.creator === session.userId) return undefined;
    requireRemovable(context, former);
    if (isStored && creation.isReturn) return returnStored(context, former, creation.location);
    if (!isStored && isOutOfReach(context, former, creation.location)) {
      context.noteLeftOut(id, true);
      return undefined;
    }
  }
  requireFreeId(context, id);
  if (!creation.isReturn) recall(context, getBoardIdFromTrashId(creation.location.parentId));
  const location = requirePlace(context, { _id: id, elementType }, creation.location);
  const content = getStartContent(context, creation, former);
  requireHandMade(elementType, content, former?.content);
  if (isClone(elementType) && !isSameClone(former, content.linkTo)) requireCloneable(context, id, content.linkTo);

  const requested = { _id: id, elementType, location, content };
  const element =
    former?.elementType === elementType
      ? revive(context, former, requested, creation.meta)
      : saveNew(context, requested, creation.meta);
  noteEdit(context, { id, fields: [PLACE, TYPE, ...getContentKeys(content)], isWork: true });
  refreshOriginalsOf(context, [element]);
  passOnDeletedOriginalOf(context, element);
  if (isApplicationPlatform(creation.meta?.platform)) users.notePlatform(session.userId, creation.meta.platform);

  if (element.acl && !isEqual(element.acl, action.acl)) {
    context.announce(({ isSender, getReader }) => {
      if (!isSender) return undefined;
      return { type: ELEMENT_UPDATE_ACL, id, acl: getVisibleAcl(getReader(), element), timestamp: Date.now() };
    });
  }
  return relayToAudience(elements, id, (receiver) => ({
    id,
    elementType,
    location: getVisibleLocation(receiver, element),
    content: element.content,
    meta: element.meta,
    acl: element.acl && getVisibleAcl(receiver.getReader(), element),
    creationSource,
  }));
};

const parseDelete = record({
  id: text,
  location: lenient(parseLocation),
  knownWork: lenient(listOf(contentText)),
  isUndoOrRedo: lenient(flag),
});

/** Keeps an element that holds more than the sender of its deletion knew: at most it goes into the trash. */
function spare(context: ActionContext, element: StoredElement, isUndoOrRedo?: boolean) {
  const { _id: id } = element;
  const isStaying = isUndoOrRedo || isLostInTrash(element);
  if (isStaying || isRemoved(context.elements, id)) {
    context.noteLeftOut(id, isStaying);
    return undefined;
  }
  const currentBoardId = getContainingBoardId(context.elements, id);
  const location = buildTrashLocation({ currentBoardId, addedDate: Date.now() });
  return relayAs(ELEMENT_MOVE_MULTI, handleMove({ moves: [{ id, location }] }, context));
}

/** Deleted rows stay, with parent and position, so that they can be restored. */
export const handleDelete: ActionHandler = (action, context) => {
  const { elements } = context;
  const deletion = parseDelete(action);
  const find = () => findRemovable(context, deletion.id);
  const element = findWithinReach(context, deletion.id, deletion.isUndoOrRedo === true, find);
  if (!element || isDeleted(element)) return undefined;
  const { _id: id, elementType } = element;
  if (isThrownAwayByOthers(context, element)) {
    context.noteLeftOut(id);
    return undefined;
  }
  context.countContents(id);
  if (!mayTakeAway(context, element)) {
    context.noteLeftOut(id, true);
    return undefined;
  }
  const isElsewhere = deletion.location && deletion.location.parentId !== element.location?.parentId;
  // All of it is deleted at once, while everybody waits. Out of a trash, any number goes in portions.
  const isTooMuch = elements.countWithin(id, NOT_DELETED) > MAX_FILED;
  if (isElsewhere || isTooMuch || !isKnownWhole(context, element, deletion))
    return spare(context, element, deletion.isUndoOrRedo);
  if (isUpToOthers(context, element)) return spare(context, element);

  const deleted = deleteWithContents(context, element);
  noteEdit(context, { id, fields: [PLACE], isWork: false });
  passOnDeletedOriginals(context, deleted);
  refreshOriginalsOf(context, deleted);

  return relayToAudience(elements, id, (receiver) => ({
    id,
    elementType,
    location: getVisibleLocation(receiver, element),
  }));
};
