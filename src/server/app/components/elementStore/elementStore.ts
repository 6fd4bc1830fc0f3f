import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { MAX_RECORD_WEIGHT } from '#common/elements/recordLimits.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { isBoard, isCommentThread, isContainerType, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import type { Clock } from '#server/database/clock.ts';
import type { Database } from '#server/database/database.ts';
import { badRequest } from '../../http/refusals.ts';
import { createBoardRoom, getContentKind, getElementLength } from './boardRoom.ts';
import { createElementFacts } from './elementFacts.ts';
import { createElementQueries } from './elementQueries.ts';
import {
  createElementRows,
  type ElementRow,
  type ElementState,
  isDeleted,
  parseElement,
  type StoredElement,
} from './elementRows.ts';
import { getWeight } from './recordWeight.ts';

const MAX_HELD_CONTAINERS = 5000;
const MAX_HELD_WEIGHT = 20e6;

/** The most that a board or a list takes: it is read again and again, for the rights to all that lies in it. */
const MAX_CONTAINER_WEIGHT = 1e6;

export function createElementStore(db: Database, getTime: Clock, room = createBoardRoom(db)) {
  const saveListeners = new Set<(element: StoredElement) => void>();
  const rows = createElementRows(db);
  const queries = createElementQueries(db, rows);
  const { getFacts, noteFacts } = createElementFacts(db);
  const { getJson, getRow } = rows;

  /** Every right is worked out from what an element lies in, as far as the root. */
  const containers = new Map<ElementId, StoredElement>();
  let heldWeight = 0;

  function forgetContainers() {
    containers.clear();
    heldWeight = 0;
  }
  db.onRollback(forgetContainers);

  function hold(element: StoredElement, weight: number) {
    if (containers.size >= MAX_HELD_CONTAINERS || heldWeight > MAX_HELD_WEIGHT) forgetContainers();
    containers.set(element._id, element);
    heldWeight += weight;
  }

  /** Deleted elements are found too. */
  function get(id: ElementId): StoredElement | undefined {
    const held = containers.get(id);
    if (held) return held;
    const json = getJson(id);
    if (json === undefined) return undefined;

    const element: StoredElement = JSON.parse(json);
    if (isContainerType(element)) hold(element, getWeight(json));
    return element;
  }

  /** The board that an element lies on, or the element itself when it is a board. Takes trash ids too. */
  function getNearestBoardId(id: ElementId) {
    const row = getRow(getBoardIdFromTrashId(id));
    return (row && isBoard(row.elementType) ? row.id : row?.boardId) ?? undefined;
  }

  function findPlace(element: StoredElement) {
    const parentId = element.location ? getBoardIdFromTrashId(element.location.parentId) : null;
    const parent = parentId ? getRow(parentId) : undefined;
    const isOnBoard = isBoard(parent?.elementType);

    let state: ElementState = isOnBoard || !parent ? 'PRESENT' : parent.state;
    if (isDeleted(element)) state = 'DELETED';
    else if (state === 'PRESENT' && element.location?.section === BoardSection.TRASH) state = 'TRASHED';

    return { parentId, boardId: (isOnBoard ? parentId : parent?.boardId) ?? null, state };
  }

  function indexAcl({ _id, acl = {}, elementType }: StoredElement) {
    db.run('DELETE FROM acl_entries WHERE board_id = ?', _id);
    if (!isBoard(elementType)) return;
    for (const [aclId, value] of Object.entries(acl))
      db.run('INSERT INTO acl_entries (board_id, acl_id, value) VALUES (?, ?, ?)', _id, aclId, value);
  }

  /** The comments of a thread come and go with it. */
  const getCommentsLength = ({ _id, elementType }: StoredElement) =>
    isCommentThread(elementType)
      ? (db.get<{ length: number | null }>(
          'SELECT sum(octet_length(record)) AS length FROM comments WHERE thread_id = ? AND NOT deleted',
          _id,
        )?.length ?? 0)
      : 0;

  /** Refuses what a full board would come to hold beyond what lies there. */
  function takeRoom(
    element: StoredElement,
    [storedWeight, weight]: readonly [number, number],
    place: ReturnType<typeof findPlace>,
    before: ElementRow | undefined,
    isOwed: boolean,
  ) {
    const former = before?.state === 'PRESENT' ? before.boardId : null;
    const boardId = place.state === 'PRESENT' ? place.boardId : null;
    const kind = getContentKind(element.elementType);
    const isThere = before && former === boardId && getContentKind(before.elementType) === kind;
    if (isThere) {
      const getContentLength = ({ content }: StoredElement) => JSON.stringify(content ?? {}).length;
      const isMore = () => !isOwed && getContentLength(element) > getContentLength(parseElement(before));
      if (boardId) room.take(boardId, kind, weight - storedWeight, isMore);
      return;
    }

    const commentsLength = getCommentsLength(element);
    if (before && former) {
      room.giveBack(former, getContentKind(before.elementType), getElementLength(storedWeight));
      room.giveBack(former, 'comments', commentsLength);
    }
    if (!boardId) return;
    room.take(boardId, kind, getElementLength(weight), () => !isOwed);
    if (commentsLength > 0) room.take(boardId, 'comments', commentsLength);
  }

  /** Any number of deleted elements can lie in a list. They go along without being read. */
  function fileDeleted(parentId: ElementId, boardId: ElementId | null, now: number) {
    const deleted = `WITH RECURSIVE deleted (id, element_type) AS (
      SELECT id, element_type FROM elements WHERE parent_id = ?1 AND state = 'DELETED' UNION
      SELECT elements.id, elements.element_type FROM deleted CROSS JOIN elements ON parent_id = deleted.id
      WHERE deleted.element_type != 'BOARD')`;
    const areElsewhere = 'id IN (SELECT id FROM deleted) AND board_id IS NOT ?2';
    db.run(
      `${deleted} INSERT OR REPLACE INTO departures (board_id, element_id, left_at)
       SELECT board_id, id, ?3 FROM elements WHERE ${areElsewhere} AND board_id IS NOT NULL`,
      ...[parentId, boardId, now],
    );
    db.run(
      `${deleted} UPDATE elements SET board_id = ?2, changed_at = ?3 WHERE ${areElsewhere}`,
      ...[parentId, boardId, now],
    );
  }

  function write(element: StoredElement, now: number, isOwed = false) {
    const { _id: id, elementType, content } = element;
    const before = getRow(id);
    const place = findPlace(element);
    const { parentId, boardId, state } = place;
    const record = JSON.stringify(element);
    const weight = getWeight(record);
    const facts = getFacts(id);
    const storedWeight = facts?.weight ?? 0;
    const maxWeight = isContainerType(elementType) && !isTask(elementType) ? MAX_CONTAINER_WEIGHT : MAX_RECORD_WEIGHT;
    // One that has grown so large before there was a limit can still be changed, moved and deleted.
    if (weight > maxWeight && storedWeight <= maxWeight) throw badRequest('That is too much for one element.', 413);
    takeRoom(element, [storedWeight, weight], place, before, isOwed);

    containers.delete(id);
    const linkTo = typeof content?.linkTo === 'string' ? content.linkTo : null;
    db.run(
      `INSERT OR REPLACE INTO elements (id, element_type, parent_id, board_id, state, link_to, changed_at, record)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[id, elementType, parentId, boardId, state, linkTo, now, record],
    );

    noteFacts(element, parentId, weight, facts);

    if (isBoard(elementType) || isBoard(before?.elementType)) indexAcl(element);
    if (!before) return;
    if (before.boardId && before.boardId !== boardId) {
      db.run(
        'INSERT OR REPLACE INTO departures (board_id, element_id, left_at) VALUES (?, ?, ?)',
        ...[before.boardId, id, now],
      );
    }

    const takesChildrenAlong = !isBoard(elementType) && (before.boardId !== boardId || before.state !== state);
    if (!takesChildrenAlong && isBoard(before.elementType) === isBoard(elementType)) return;
    // Most elements hold nothing, and a list can have thousands of them.
    if (!db.get('SELECT 1 FROM elements WHERE parent_id = ? LIMIT 1', id)) return;
    for (const child of queries.getChildren(id)) write(child, now);
    fileDeleted(id, isBoard(elementType) ? id : boardId, now);
  }

  return {
    ...queries,
    get,
    getRow,
    getReadLength: rows.getReadLength,
    getNearestBoardId,

    /** How long it takes to read the record. */
    getWeight: (id: ElementId) => getFacts(id)?.weight ?? 0,

    /**
     * Stores the record whole and files what lies in it under its new board. The parent must be stored first. With `isOwed`,
     * it takes its room on a full board, too.
     */
    save(element: StoredElement, { isOwed = false } = {}) {
      db.transaction(() => write(element, getTime(), isOwed));
      for (const listener of saveListeners) listener(element);
    },

    /** Gives clones another original. To save each as a whole would take many times as long, and one can have thousands. */
    relinkClones(clones: readonly StoredElement[], originalId: ElementId) {
      const now = getTime();
      for (const clone of clones) {
        const { _id, content, meta } = clone;
        const record = JSON.stringify({
          ...clone,
          content: { ...content, linkTo: originalId },
          meta: { ...meta, versionId: createServerVersionId(meta?.versionId) },
        });
        db.run(
          'UPDATE elements SET link_to = ?, changed_at = ?, record = ? WHERE id = ?',
          originalId,
          now,
          record,
          _id,
        );
      }
    },

    /** The listener runs inside the caller's transaction, which may still be rolled back. Answers what ends it. */
    onSave(listener: (element: StoredElement) => void) {
      saveListeners.add(listener);
      return () => void saveListeners.delete(listener);
    },
  };
}

export type ElementStore = ReturnType<typeof createElementStore>;
