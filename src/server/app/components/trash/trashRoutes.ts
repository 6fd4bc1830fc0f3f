import { setImmediate as letOthersRun } from 'node:timers/promises';
import { groupBy } from 'es-toolkit';
import { BATCH_ACTION_TYPE } from '#common/actions/batchActions.ts';
import { type ShortcutTargetsResponse, TRASH_ROUTE, TRASH_SHORTCUT_TARGETS_ROUTE } from '#common/api/trashApi.ts';
import { ELEMENT_DELETE } from '#common/elements/elementConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias, isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { readFlag, readNumber, readText } from '../../http/input.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { holdBack } from '../../publisher.ts';
import { createElementAnswer, type ElementAnswer } from '../boards/elementAnswer.ts';
import { passOnDeletedOriginals } from '../clones/detachClones.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import { bringHome } from '../elementChanges/bringHome.ts';
import { deleteOffBoards, deletePart, isUpToOthers, mayDelete } from '../elementChanges/deletedContents.ts';
import { type ChangeContext, toChangeContext } from '../elementChanges/elementChecks.ts';
import { getOwnerId } from '../elementChanges/elementWrites.ts';
import { mayTakeAway } from '../elementChanges/takingAway.ts';
import { type ElementRow, isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { createReader } from '../permissions/rights.ts';
import { cutPage, getTrashEntries, isStillInTrash, type TrashEntry, type TrashOwner } from './trashEntries.ts';

const PAGE_SIZE = 50;
/** In ms. */
const PORTION_TIME = 30;

/** The tile of a shortcut waits for its board, and nothing but this says that it will never come. */
function addMissingTarget(answer: ElementAnswer, { elementType, linkTo }: ElementRow) {
  if (!isAlias(elementType) || !linkTo) return;
  const target = answer.elements.getRow(linkTo);
  if (!target || !answer.isAvailable(target)) answer.addSkeleton(linkTo);
}

/** What lies on a trashed board is fetched when that is opened. */
function addWithContents(answer: ElementAnswer, id: ElementId) {
  const row = answer.elements.getRow(id);
  if (!row || !answer.isAvailable(row) || !answer.elements.isReadable(id)) return;

  answer.add(row);
  addMissingTarget(answer, row);
  if (isBoard(row.elementType)) return;
  for (const child of answer.elements.getChildren(id)) {
    if (!isElementInTrashSection(child)) addWithContents(answer, child._id);
  }
}

/** All of a large trash is looked through in the thread for searches. */
async function findEntries({ searchThread, holder, user }: UserCall, whose: TrashOwner, text: string) {
  const request = { holder, user: { _id: user._id }, whose, text };
  const entries: TrashEntry[] = JSON.parse(await searchThread.ask(user._id, { kind: 'trash', request }));
  return entries;
}

async function getTrash(call: UserCall) {
  const before = readNumber(call.query, 'before') ?? Infinity;
  const whose = readFlag(call.query, 'other-users') ? 'others' : 'own';
  const text = readText(call.query, 'query')?.trim();
  const all = text ? await findEntries(call, whose, text) : getTrashEntries(call, whose);
  const entries = all.filter(({ addedDate }) => addedDate < before);
  const page = cutPage(entries, PAGE_SIZE);

  const answer = createElementAnswer(call.elements, call.holder);
  for (const { id } of page) addWithContents(answer, id);
  return answer.toBody(call.comments, {
    hasMore: page.length < entries.length,
    hasOlderTrash: false,
    earliestTimestamp: page.at(-1)?.addedDate,
  });
}

/** The boards that would go with the user's trash although a shortcut outside it leads to them. Names none that is closed. */
function getShortcutTargets(call: UserCall): ShortcutTargetsResponse {
  const entryIds = getTrashEntries(call, 'own').map(({ id }) => id);
  const { canRead } = createReader(call.elements, call.holder);
  const boards = call.elements
    .getBoardsWithShortcutsFromOutside(entryIds)
    .filter((board) => canRead(board._id) && mayDelete(call, board));
  return { boards: boards.map((board) => ({ id: board._id, title: getTitle(board) ?? '' })) };
}

const toDeleteAction = ({ _id: id, elementType }: StoredElement) => ({
  type: ELEMENT_DELETE,
  id,
  elementType,
  timestamp: Date.now(),
  remote: true,
});

/** Each board hears of what lay on it, and a deleted board of its own end. The user hears of all that they had trashed. */
function publishDeletions({ elements, publisher, user }: UserCall, trashed: StoredElement[], deleted: StoredElement[]) {
  const publish = (channel: string, gone: StoredElement[]) =>
    publisher.publish([channel], { type: BATCH_ACTION_TYPE, payload: gone.map(toDeleteAction) });

  const byBoard = groupBy(deleted, ({ _id }) => elements.getRow(_id)?.boardId ?? _id);
  for (const [boardId, gone] of Object.entries(byBoard)) publish(boardId, gone);
  for (const board of deleted.filter(isBoard)) publish(board._id, [board]);
  if (trashed.length > 0) publish(getPersonalUserChannel(user._id), trashed);
}

/** What is still to be deleted: entries, and what lies on the boards that have gone with the last one. */
type Rest = { entries: TrashEntry[]; lastId: ElementId; boardIds: ElementId[] };

const isLeftOver = ({ entries, boardIds }: Rest) => entries.length + boardIds.length > 0;

/** It goes on lying in the trash, as if the owner had put it there. Somebody else's board goes home: its owner may not look there. */
function leaveToOwner(context: ChangeContext, element: StoredElement) {
  const { elements } = context;
  const { _id, location } = element;
  const ownerId = getOwnerId(elements, _id);
  if (!location || ownerId !== getOwnerId(elements, location.parentId)) return bringHome(context, element, ownerId);
  const position = { ...location.position, addedBy: ownerId };
  elements.save({ ...element, location: { ...location, position } });
}

/** Deletes for good what a moment allows, and takes it out of the rest. */
function emptyPartly(call: UserCall, rest: Rest) {
  const { db, elements, publisher } = call;
  const { publish, release } = holdBack(publisher);
  const context = toChangeContext(call, publish);
  const deadline = performance.now() + PORTION_TIME;
  const trashed: StoredElement[] = [];

  function deleteEntry(entry: TrashEntry): StoredElement[] {
    const element = elements.isReadable(entry.id) ? elements.get(entry.id) : undefined;
    if (!element) return [];
    const isLeft = isStillInTrash(call, entry) && mayTakeAway(context, element);
    // One element may lie on another, and have gone with it already. What was restored meanwhile stays.
    if (isLeft || isDeleted(element)) trashed.push(element);
    if (!isLeft) return [];
    if (isUpToOthers(context, element)) {
      leaveToOwner(context, element);
      return [];
    }
    rest.lastId = entry.id;
    return deleteOffBoards(context, element);
  }

  function deleteOnBoard(boardId: ElementId): StoredElement[] {
    const part = deletePart(context, rest.lastId, boardId);
    if (part.length === 0) rest.boardIds.shift();
    return part;
  }

  const deleted = db.transaction(() => {
    const all: StoredElement[] = [];
    while (isLeftOver(rest) && performance.now() < deadline) {
      const [boardId] = rest.boardIds;
      const entry = boardId ? undefined : rest.entries.shift();
      const part = entry ? deleteEntry(entry) : deleteOnBoard(boardId);
      rest.boardIds.push(...part.filter(isBoard).map(({ _id }) => _id));
      all.push(...part);
    }
    passOnDeletedOriginals(context, all);
    refreshOriginalsOf(context, all);
    return all;
  });

  publishDeletions(call, trashed, deleted);
  release();
  void call.chores.workOff(call);
}

/** A trash can hold thousands of elements, and so can a board in it: others get their turn in between. */
async function emptyTrash(call: UserCall) {
  const rest: Rest = { entries: getTrashEntries(call, 'own'), lastId: '', boardIds: [] };
  while (isLeftOver(rest)) {
    emptyPartly(call, rest);
    await letOthersRun();
  }
  return {};
}

export const trashRoutes: Route[] = [
  { method: 'GET', path: TRASH_ROUTE, handle: getTrash },
  { method: 'GET', path: TRASH_SHORTCUT_TARGETS_ROUTE, handle: getShortcutTargets },
  { method: 'DELETE', path: TRASH_ROUTE, handle: emptyTrash },
];
