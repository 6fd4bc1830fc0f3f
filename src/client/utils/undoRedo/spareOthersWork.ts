// A step is replayed only where the elements are still as it left them. How it left them, its opposite tells.

import { isEqual, once, pick } from 'es-toolkit';
import type { Action } from '#common/actions/actionTypes.ts';
import { type CommentChangeAction, type CommentUpdate, isCommentChange } from '#common/comments/commentActions.ts';
import { COMMENTS_ADD, COMMENTS_DELETE, COMMENTS_UPDATE } from '#common/comments/commentConstants.ts';
import type { CommentRecord } from '#common/comments/commentModelUtil.ts';
import { withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import type { UnreplayedAction } from '#common/elements/elementActionKinds.ts';
import type {
  ElementAction,
  ElementChanges,
  ElementConvertToCloneAction,
  ElementConvertToCloneRevertAction,
  ElementCreateAction,
  ElementDeleteAction,
  ElementMove,
  ElementMoveAndUpdateAction,
  ElementMoveMultiAction,
  ElementSetTypeAction,
  ElementUpdate,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
} from '#common/elements/elementConstants.ts';
import type { ContentKey, ImQVElementMap, MaybeElement } from '#common/elements/elementModel.ts';
import { PLACE } from '#common/elements/utils/describeEdits.ts';
import { getNearestBoardId, isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { getBoardIdFromTrashId, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getContent,
  getContentField,
  getContentKeys,
  getElementType,
  getLocation,
  getParentId,
  isLocked,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { isAsExpected, isAt, isSameValue } from '#common/elements/utils/expectedElement.ts';
import { getCommentWork, getHandWork, losesMore } from '#common/elements/utils/handWork.ts';
import { spareChanges } from '#common/elements/utils/replayedChanges.ts';
import {
  getReaderIds,
  holdsOnlyCopies,
  isInsideItself,
  isPlaceGone,
  isTypeHeld,
} from '#common/elements/utils/undoRules.ts';
import { getComment } from '../../element/comment/store/commentsSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { annotationReplay, drawingReplay } from './drawingReplay.ts';
import { createGround, getPlacesInUse, isAmong, isInUse } from './ground.ts';
import { getWorkers, getWrittenFields, type HeardEdits } from './heardEdits.ts';
import { replayReaction } from './replayReaction.ts';
import { tableReplay } from './tableReplay.ts';

/** Of a text that others have changed since, only what this user had written is taken back. */
function getSparedChanges(
  element: MaybeElement,
  changes: ElementChanges = {},
  expected?: ElementChanges,
  written?: ReadonlySet<string>,
) {
  const getCurrent = (key: ContentKey) => getContentField(element, key);
  const { standing, texts, textBases } = spareChanges(element, changes, expected, written);
  const merged = withMergedTexts(texts, textBases, getCurrent, { isSeen: true, isReplay: true });
  const replayed = getContentKeys(merged).filter((key) => !isSameValue(merged[key], getCurrent(key)));
  return { ...standing, ...pick(merged, replayed) };
}

const byId = <Entry extends { id: string }>(entries: Entry[]) => new Map(entries.map((entry) => [entry.id, entry]));

function spareUpdateEntry(
  element: MaybeElement,
  update: ElementUpdate,
  expected: ElementUpdate | undefined,
  since: HeardEdits,
): ElementUpdate[] {
  if (!element) return [];
  const written = getWrittenFields(since, update.id);
  const { tableBase, tableEdit } = update;
  if (update.reactionLatest) return replayReaction(update, getContentField(element, 'reactions'));
  if (tableBase && tableEdit) return tableReplay.current?.(element, update, { tableBase, tableEdit }, written) ?? [];
  if (update.touchedStrokeIds?.length && expected && !isAsExpected(element, expected.changes, 'drawing'))
    return drawingReplay.current?.(element, update, expected.changes) ?? [];
  const before = { ...update.expected?.changes, ...expected?.changes };
  const changes = getSparedChanges(element, update.changes, before, written);
  const location = isAt(element, expected?.location) && !written.has(PLACE) ? update.location : undefined;
  return location || Object.keys(changes).length > 0 ? [{ ...update, changes, location }] : [];
}

function spareUpdates(
  elements: ImQVElementMap,
  action: ElementUpdateAction,
  opposite: ElementUpdateAction,
  since: HeardEdits,
) {
  const expected = byId(opposite.updates);
  // A synced copy can be edited, and its edits undone, while its original is in the trash.
  const isOutsideTrash = (id: string | undefined) => !!id && elements.has(id) && !isElementInTrash(elements, id);
  const updates = action.updates
    .filter(({ id, cloneId }) => isOutsideTrash(id) || isOutsideTrash(cloneId))
    .flatMap((update) => spareUpdateEntry(elements.get(update.id), update, expected.get(update.id), since));
  return updates.length > 0 ? { ...action, updates } : undefined;
}

/** Whether a move to another board takes work from somebody, or shows it to people who cannot see it now. */
function isTakenAway(
  elements: ImQVElementMap,
  { id, location }: ElementMove,
  workers: ReadonlySet<string | undefined>,
) {
  const places = [getParentId(elements.get(id)) ?? '', location.parentId].map(getBoardIdFromTrashId);
  const [from, to] = places.map((placeId) => getReaderIds((each) => elements.get(each), placeId));
  const isLost = [...workers].some((userId = '') => from.has(userId) && !to.has(userId));
  return isLost || (workers.size > 0 && [...to].some((readerId) => !from.has(readerId)));
}

function spareMoves(
  state: RootState,
  action: ElementMoveMultiAction,
  opposite: ElementMoveMultiAction,
  since: HeardEdits,
) {
  const elements = getElements(state);
  const ground = createGround(state);
  const expected = byId(opposite.moves);
  // For a thousand moved notes, too, the paths of all that was heard are worked out once.
  const findPlacesInUse = once(() => getPlacesInUse(state));
  const findWorkers = once(() => getWorkers(since, elements));
  const changesBoard = ({ id, location }: ElementMove) =>
    getNearestBoardId(elements, getBoardIdFromTrashId(location.parentId)) !==
    getNearestBoardId(elements, getBoardIdFromTrashId(getParentId(elements.get(id)) ?? ''));
  const moves = action.moves
    .filter(({ id }) => elements.has(id) && isAt(elements.get(id), expected.get(id)?.location))
    .filter(({ id, location }) => !isPlaceGone(ground, id, location) && !isInsideItself(ground, id, location))
    .filter(({ id, autoPush }) => autoPush || !getWrittenFields(since, id).has(PLACE))
    // What has only made way goes back with its neighbours, which would cover it otherwise.
    .filter(({ id, autoPush }) => autoPush || !isLocked(elements.get(id)) || !getWrittenFields(since, id).has('locked'))
    .filter(
      (move) =>
        !changesBoard(move) ||
        !(
          isAmong(findPlacesInUse(), elements, move.id) ||
          isTakenAway(elements, move, findWorkers().get(move.id) ?? new Set())
        ),
    );
  return moves.length > 0 ? { ...action, moves } : undefined;
}

function spareMoveAndUpdate(
  element: MaybeElement,
  action: ElementMoveAndUpdateAction,
  opposite: typeof action,
  since: HeardEdits,
) {
  const { location, changes = {} } = opposite;
  // An annotation's place and width are the frame of its strokes.
  const frameKeys: ContentKey[] = action.touchedStrokeIds ? ['drawing', 'width'] : ['drawing'];
  if (!isAt(element, location) || !frameKeys.every((key) => isAsExpected(element, changes, key)))
    return action.touchedStrokeIds && annotationReplay.current?.(element, action, opposite);
  return { ...action, changes: getSparedChanges(element, action.changes, changes, getWrittenFields(since, action.id)) };
}

function spareSetType(
  state: RootState,
  action: ElementSetTypeAction,
  opposite: ElementSetTypeAction,
  since: HeardEdits,
) {
  const { id } = action;
  const elements = getElements(state);
  const element = elements.get(id);
  const hasOthers = () => getWorkers(since, elements).has(id);
  const isHeld = isTypeHeld(
    element,
    { ...action, expected: opposite },
    { written: getWrittenFields(since, id), hasOthers },
  );
  // Another type has other editors.
  if (!isHeld || isElementInTrash(elements, id) || isInUse(state, id)) return undefined;
  const changes = getSparedChanges(element, action.changes, opposite.changes);
  const retyped = { elementType: action.elementType, content: { ...getContent(element), ...changes } };
  return losesMore(element, retyped, action.knownWork)
    ? undefined
    : { ...action, changes, location: getLocation(element) };
}

function spareConversion(
  element: MaybeElement,
  action: ElementConvertToCloneAction,
  { clonedElementOriginalType, clonedElementOriginalContent = {} }: ElementConvertToCloneRevertAction,
) {
  const keys = getContentKeys(clonedElementOriginalContent);
  const isUntouched =
    keys.every((key) => isAsExpected(element, clonedElementOriginalContent, key)) &&
    !losesMore(element, undefined, action.knownWork);
  return getElementType(element) === clonedElementOriginalType && isUntouched ? action : undefined;
}

/**
 * When its creation is undone, this window has taken back all else that it did to the element. What is in it beyond that
 * creation came from elsewhere, and keeps it. So does somebody who is at work on it. The same goes for the redo of a
 * deletion, which began with the given creation.
 */
function spareDelete(state: RootState, action: ElementDeleteAction, creation: ElementCreateAction) {
  const element = getElements(state).get(action.id);
  const location = getLocation(element);
  const isUntouched =
    isEqual(getHandWork(element), getHandWork(creation)) &&
    !isInUse(state, action.id) &&
    holdsOnlyCopies(createGround(state), action.id);
  return location && isUntouched ? { ...action, location } : undefined;
}

function spareComment(state: RootState, action: CommentChangeAction, opposite: CommentUpdate) {
  const elements = getElements(state);
  if (!elements.has(action.threadId) || isElementInTrash(elements, action.threadId)) return undefined;
  const comment = getComment(state, action);
  if (action.type === COMMENTS_ADD) return comment ? undefined : action;
  if (!comment || (opposite.text && !isSameValue(comment.text, opposite.text))) return undefined;
  if (action.type === COMMENTS_DELETE)
    return isEqual(getCommentWork(comment), getCommentWork(opposite as CommentRecord)) ? action : undefined;
  if (action.type !== COMMENTS_UPDATE || !action.contentUpdate?.reactionLatest) return action;
  const [contentUpdate] = replayReaction(action.contentUpdate, comment.content?.reactions);
  return contentUpdate && { ...action, contentUpdate };
}

/** A deletion that the service has turned into a move, since others had added to the element, is taken back as one. */
function spareCreate(elements: ImQVElementMap, action: ElementCreateAction): Action | undefined {
  const { id, location, sync } = action;
  if (!elements.has(location.parentId)) return undefined;
  const element = elements.get(id);
  if (!element) return action;
  const move: ElementMoveMultiAction = {
    type: ELEMENT_MOVE_MULTI,
    moves: [{ id, location, from: getLocation(element) }],
    sync,
  };
  return isElementInTrashSection(element) ? move : undefined;
}

/** The part of an undo or redo action that can be seen and destroys nothing done since; nothing when none is left. */
export function spareOthersWork(
  state: RootState,
  replayed: Action,
  opposite: Action | undefined,
  since: HeardEdits,
): Action | undefined {
  if (isCommentChange(replayed)) return spareComment(state, replayed, opposite as CommentChangeAction);
  const action = replayed as ElementAction;
  const elements = getElements(state);

  switch (action.type) {
    case ELEMENT_CREATE:
      return spareCreate(elements, action);
    case ELEMENT_DELETE:
      return spareDelete(state, action, opposite as ElementCreateAction);
    case ELEMENT_UPDATE:
      return spareUpdates(elements, action, opposite as typeof action, since);
    case ELEMENT_MOVE_MULTI:
      return spareMoves(state, action, opposite as typeof action, since);
    case ELEMENT_MOVE_AND_UPDATE:
      return spareMoveAndUpdate(elements.get(action.id), action, opposite as typeof action, since);
    case ELEMENT_SET_TYPE:
      return spareSetType(state, action, opposite as typeof action, since);
    case ELEMENT_CONVERT_TO_CLONE:
      return spareConversion(elements.get(action.id), action, opposite as ElementConvertToCloneRevertAction);
    case ELEMENT_CONVERT_TO_CLONE_REVERT:
      return isClone(elements.get(action.clonedElementId)) ? action : undefined;
    default:
      return action satisfies UnreplayedAction;
  }
}
