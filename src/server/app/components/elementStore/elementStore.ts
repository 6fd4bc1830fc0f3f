import { isEqual } from 'es-toolkit';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementId, QVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { MAX_RECORD_WEIGHT } from '#common/elements/recordLimits.ts';
import {
  getBoardIdFromTrashId,
  isElementInList,
  isElementInTrashSection,
} from '#common/elements/utils/elementLocationUtils.ts';
import { getPosition, getScore } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isCommentThread, isContainerType, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { createServerVersionId } from '#common/elements/utils/elementVersionComparisonUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import type { Clock } from '#server/database/clock.ts';
import type { Database } from '#server/database/database.ts';
import { badRequest } from '../../http/refusals.ts';
import { createBoardRoom, getContentKind, getElementLength } from './boardRoom.ts';
import { getWeight } from './recordWeight.ts';

export type StoredElement = Omit<QVElement, 'id' | '_id' | 'temp'> & { _id: ElementId };

/**
 * The state on the element's own board: what lies in a trashed column is trashed, what lies on a trashed board is not.
 */
type ElementState = 'PRESENT' | 'TRASHED' | 'DELETED';

export type ElementRow = {
  id: ElementId;
  elementType: ElementType;
  /** The nearest board above the element; for a board the one that it stands on. */
  boardId: ElementId | null;
  state: ElementState;
  linkTo: ElementId | null;
  changedAt: number;
  /** In bytes, that of a record which is read only when somebody asks for it. */
  length?: number;
  /** The record as JSON text: large boards are answered without being parsed. */
  json: string;
};

const MAX_HELD_CONTAINERS = 5000;
const MAX_HELD_WEIGHT = 20e6;

/** The most that a board or a list takes: it is read again and again, for the rights to all that lies in it. */
const MAX_CONTAINER_WEIGHT = 1e6;

/** In bytes. Longer records are read one by one: all of a board, or of a trash, would fill the memory. */
const LONG_RECORD = 100_000;

const COLUMNS = `id, element_type AS elementType, board_id AS boardId, state, link_to AS linkTo,
  changed_at AS changedAt`;
/** Answers the length in place of a long record. */
const SELECT_ROWS = `SELECT ${COLUMNS}, iif(octet_length(record) <= ${LONG_RECORD}, record, octet_length(record)) AS json
  FROM readable_elements`;

/** By the columns of `element_facts`. */
type Facts = {
  weight: number;
  parent_id: ElementId | null;
  section: string | null;
  score: number | null;
  trashed_at: number | null;
  trashed_by: string | null;
  creator: string | null;
  last_editor: string | null;
  is_unfinished: number | null;
};
const FACTS = 'parent_id, section, score, trashed_at, trashed_by, creator, last_editor, is_unfinished';

export const parseElement = (row: ElementRow): StoredElement => JSON.parse(row.json);

export const isDeleted = (element: StoredElement) => element.location?.section === BoardSection.DELETED;

/** The record without its long fields, as JSON text. */
const OUTLINE = `json_set(record, '$.content', json((
  SELECT json_group_object(key, json(CASE
    WHEN type IN ('object', 'array') THEN value WHEN type IN ('null', 'true', 'false') THEN type ELSE json_quote(value) END))
  FROM json_each(record, '$.content') WHERE type = 'null' OR octet_length(value) < 10000)))`;

/** Whether a file may still be on its way, or its smaller copies and its preview. */
const isWaitingForFile = ({ content: { image, file, uploadId } = {} }: StoredElement) =>
  !image?.regular && !!(image?.original || file?.url || uploadId);

export function createElementStore(db: Database, getTime: Clock, room = createBoardRoom(db)) {
  const saveListeners = new Set<(element: StoredElement) => void>();
  let readLength = 0;

  function getJson(id: ElementId) {
    const row = db.get<Pick<ElementRow, 'json'> & Pick<Facts, 'weight'>>(
      'SELECT record AS json, weight FROM elements LEFT JOIN element_facts ON element_id = id WHERE id = ?',
      id,
    );
    readLength += row?.weight ?? 0;
    return row?.json;
  }

  /** The record is read when somebody asks for it: that of a large table takes longer than all else about an edit. */
  const rowWithLateJson = {
    id: '',
    get json() {
      return getJson(this.id) ?? 'null';
    },
  };

  const withLateJson = (row: Omit<ElementRow, 'json'>): ElementRow =>
    Object.assign(Object.create(rowWithLateJson), row);

  function getRow(id: ElementId): ElementRow | undefined {
    const row = db.get<Omit<ElementRow, 'json'>>(
      `SELECT ${COLUMNS}, octet_length(record) AS length FROM elements WHERE id = ?`,
      id,
    );
    return row && withLateJson(row);
  }

  const getRows = (sql: string, ...values: (string | number)[]) =>
    db.all<Omit<ElementRow, 'json'> & { json: string | number }>(sql, ...values).map((found) => {
      if (typeof found.json === 'string') return found as ElementRow;
      const { json: length, ...row } = found;
      return withLateJson({ ...row, length });
    });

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

  /** Trashed and deleted children included. */
  const getAllChildren = (id: ElementId) => getRows(`${SELECT_ROWS} WHERE parent_id = ?`, id).map(parseElement);

  /**
   * Trashed children included, in the order in which they were saved last. Reads nothing of the deleted ones: any number can
   * have lain in one place.
   */
  const getChildren = (id: ElementId) =>
    getRows(
      `${SELECT_ROWS} WHERE place IN (
         SELECT elements.rowid FROM element_facts AS facts CROSS JOIN elements ON id = element_id
         WHERE facts.parent_id = ? AND facts.section != 'DELETED')`,
      id,
    ).map(parseElement);

  /** No element of the list has a higher one. Minus infinity for an empty list. */
  const getLastScore = (parentId: ElementId) =>
    db.get<{ score: number | null }>(
      'SELECT max(score) AS score FROM element_facts WHERE parent_id = ? AND score IS NOT NULL',
      parentId,
    )?.score ?? -Infinity;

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

  const getFacts = (id: ElementId) =>
    db.get<Facts>(`SELECT weight, ${FACTS} FROM element_facts WHERE element_id = ?`, id);

  /** Notes what is asked of many elements at once: to read all their records for it would hold everybody up. */
  function noteFacts(element: StoredElement, parentId: ElementId | null, weight: number, stored?: Facts) {
    const { addedDate, addedBy } = getPosition(element) ?? {};
    const isTrashed = isElementInTrashSection(element);
    const facts: Facts = {
      weight,
      parent_id: parentId,
      section: element.location?.section ?? null,
      score: isElementInList(element) ? (getScore(element) ?? 0) : null,
      trashed_at: isTrashed ? Number(addedDate) || 0 : null,
      trashed_by: isTrashed ? (addedBy ?? null) : null,
      creator: element.meta?.creator ?? null,
      last_editor: element.meta?.modifiedBy ?? null,
      is_unfinished: isWaitingForFile(element) ? 1 : null,
    };
    const { _id } = element;
    // Most edits change none of what the indexes hold.
    if (stored && isEqual({ ...stored, weight }, facts)) {
      if (stored.weight !== weight) db.run('UPDATE element_facts SET weight = ? WHERE element_id = ?', weight, _id);
    } else
      db.run(
        `INSERT OR REPLACE INTO element_facts (element_id, weight, ${FACTS}) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[_id, ...Object.values(facts)],
      );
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
    room.take(boardId, kind, getElementLength(weight));
    if (commentsLength > 0) room.take(boardId, 'comments', commentsLength);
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
    if (takesChildrenAlong || isBoard(before.elementType) !== isBoard(elementType)) {
      for (const child of getAllChildren(id)) write(child, now);
    }
  }

  return {
    get,
    getRow,
    getChildren,
    getAllChildren,
    getNearestBoardId,
    getLastScore,
    /** How many characters have been read one element at a time since the service has started. */
    getReadLength: () => readLength,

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

    /** How much lies in the element at any depth, in every state. */
    countWithin: (id: ElementId) =>
      db.get<{ count: number }>(
        `WITH RECURSIVE below (id) AS (
           SELECT id FROM elements WHERE parent_id = ? UNION
           SELECT elements.id FROM below JOIN elements ON parent_id = below.id)
         SELECT count(*) AS count FROM below`,
        id,
      )?.count ?? 0,

    /** How many elements are shown in it at any depth, counted up to a limit, and how long they are together with it. */
    measureShownWithin: (id: ElementId, limit: number) =>
      db.get<{ count: number; length: number }>(
        `WITH RECURSIVE below (id) AS (
           SELECT id FROM elements WHERE parent_id = ?1 AND state = 'PRESENT' UNION
           SELECT elements.id FROM below JOIN elements ON parent_id = below.id AND state = 'PRESENT' LIMIT ?2)
         SELECT (SELECT count(*) FROM below) AS count, sum(weight) AS length
         FROM element_facts WHERE element_id = ?1 OR element_id IN below`,
        ...[id, limit],
      ) ?? { count: 0, length: 0 },

    /** The least coordinates of what lies on the board's canvas. */
    getCanvasCorner: (id: ElementId) => db.get<Point>('SELECT x, y FROM canvas_corners WHERE board_id = ?', id),

    /** How many elements lie one inside the other below this one, in any state, counted up to a limit. */
    getHeight: (id: ElementId, limit: number) =>
      db.get<{ height: number }>(
        `WITH RECURSIVE below (id, level) AS (
           SELECT ?, 0 UNION ALL
           SELECT elements.id, level + 1 FROM below JOIN elements ON parent_id = below.id WHERE level < ?)
         SELECT max(level) AS height FROM below`,
        ...[id, limit],
      )?.height ?? 0,

    /** Elements that are not deleted, while what they lie in is deleted or missing. Goes through all elements. */
    getOrphans: () =>
      getRows(
        `${SELECT_ROWS} WHERE id IN (
           SELECT /* goes through all */ element_id FROM element_facts AS child
           WHERE parent_id IS NOT NULL AND section != 'DELETED' AND NOT EXISTS (
             SELECT 1 FROM element_facts WHERE element_id = child.parent_id AND section IS NOT 'DELETED'))`,
      ).map(parseElement),

    /**
     * What the user has made and what is on the user's boards, in every state. Goes through all elements, but leaves it to
     * the caller to read each.
     */
    getRowsOfUser: (userId: string) =>
      db
        .all<Omit<ElementRow, 'json'>>(
          `WITH /* goes through all */ owned AS (SELECT board_id FROM acl_entries WHERE acl_id = ?1 AND value > 0 AND value & ?2)
           SELECT ${COLUMNS} FROM elements WHERE id IN (
             SELECT board_id FROM owned UNION SELECT id FROM elements WHERE board_id IN owned
             UNION SELECT element_id FROM element_facts WHERE creator = ?1)
           ORDER BY changed_at DESC`,
          ...[userId, ACCESS_BITS.OWNER],
        )
        .map(withLateJson),

    /** What remains can be seen on its board, and deleted there. Not parsed here, which takes far longer. */
    getOutline: (id: ElementId) =>
      db.get<{ json: string }>(`SELECT ${OUTLINE} AS json FROM readable_elements WHERE id = ?`, id)?.json,
    getWithoutPlace: (id: ElementId) =>
      db.get<{ json: string }>(
        `SELECT json_remove(record, '$.location', '$.acl') AS json FROM readable_elements WHERE id = ?`,
        id,
      )?.json,

    /** How long it takes to read the record. */
    getWeight: (id: ElementId) => getFacts(id)?.weight ?? 0,

    /** Whether a damage of the disk has left the record as it was. Whatever comes from `element_facts` does not show that. */
    isReadable: (id: ElementId) => !!db.get('SELECT 1 FROM readable_elements WHERE id = ?', id),

    /** For those of the elements that are neither deleted nor in the trash: the board whose rights count for them. */
    getPresentBoardIds: (ids: ElementId[]): ReadonlyMap<ElementId, ElementId> =>
      new Map(
        db
          .all<{ id: ElementId; boardId: ElementId }>(
            `SELECT id, iif(element_type = 'BOARD', id, board_id) AS boardId FROM elements
             WHERE id IN (SELECT value FROM json_each(?)) AND state = 'PRESENT'`,
            JSON.stringify(ids),
          )
          .map(({ id, boardId }) => [id, boardId]),
      ),

    /** The aliases or clones of an element, in every state. */
    getRowsLinkingTo: (id: ElementId) => getRows(`${SELECT_ROWS} WHERE link_to = ?`, id),

    /** The boards within the elements, themselves included, that are not deleted. */
    getBoardsWithin: (ids: ElementId[]) =>
      getRows(
        `WITH RECURSIVE within (id) AS (
             SELECT value FROM json_each(?) UNION
             SELECT elements.id FROM within JOIN elements ON parent_id = within.id AND state != 'DELETED')
           ${SELECT_ROWS} WHERE id IN (
             SELECT id FROM within CROSS JOIN elements USING (id) WHERE element_type = 'BOARD' AND state != 'DELETED')`,
        JSON.stringify(ids),
      ).map(parseElement),

    /** The boards within the elements, themselves included, to which a shortcut leads that does not lie within them. */
    getBoardsWithShortcutsFromOutside: (ids: ElementId[]) =>
      getRows(
        `WITH RECURSIVE within (id) AS (
             SELECT value FROM json_each(?) UNION
             SELECT elements.id FROM within JOIN elements ON parent_id = within.id AND state != 'DELETED')
           ${SELECT_ROWS} WHERE element_type = 'BOARD' AND id IN (
             SELECT link_to FROM elements
             WHERE link_to IN within AND element_type = 'ALIAS' AND state = 'PRESENT' AND id NOT IN within)`,
        JSON.stringify(ids),
      ).map(parseElement),

    /** The boards on which clones of the element lie that are not deleted. One element can have very many. */
    getCloneBoards: (id: ElementId) =>
      db.all<{ boardId: ElementId | null; state: ElementState }>(
        `SELECT DISTINCT board_id AS boardId, state FROM elements
         WHERE link_to = ? AND element_type = 'CLONE' AND state != 'DELETED'`,
        id,
      ),

    /** The originals of the clones that lie in the element at any depth, the element included. */
    getOriginalIdsWithin: (id: ElementId) =>
      db
        .all<{ id: ElementId }>(
          `WITH RECURSIVE within (id, element_type, link_to) AS (
             SELECT id, element_type, link_to FROM elements WHERE id = ? UNION
             SELECT elements.id, elements.element_type, elements.link_to FROM within
             JOIN elements ON parent_id = within.id AND state != 'DELETED')
           SELECT DISTINCT link_to AS id FROM within WHERE element_type = 'CLONE' AND link_to IS NOT NULL`,
          id,
        )
        .map((row) => row.id),

    /** The clones of the element and of what lies in it at any depth, all of them in every state. */
    getClonesWithin: (id: ElementId) =>
      getRows(
        `WITH RECURSIVE within (id) AS (
             SELECT ? UNION SELECT elements.id FROM within JOIN elements ON parent_id = within.id)
           ${SELECT_ROWS} WHERE link_to IN within AND element_type = 'CLONE'`,
        id,
      ).map(parseElement),

    getRowsOnBoard: (boardId: ElementId) => getRows(`${SELECT_ROWS} WHERE board_id = ? AND state = 'PRESENT'`, boardId),

    /** The boards, aliases and clones on a board: everything that leads elsewhere. */
    getLeadingRowsOnBoard: (boardId: ElementId) =>
      getRows(
        `${SELECT_ROWS} WHERE board_id = ? AND element_type IN ('BOARD', 'ALIAS', 'CLONE') AND state = 'PRESENT'`,
        boardId,
      ),

    /** What changed on a board or left it, in every state. A change in the very millisecond may be news, so it counts. */
    getRowsChangedSince: (boardId: ElementId, time: number) =>
      getRows(
        `${SELECT_ROWS} WHERE board_id = ?1 AND changed_at >= ?2
         UNION ${SELECT_ROWS} WHERE id IN (SELECT element_id FROM departures WHERE board_id = ?1 AND left_at >= ?2)`,
        boardId,
        time,
      ),

    /** The boards within the element that are not deleted, itself included. */
    getBoardIdsWithin: (id: ElementId) =>
      db
        .all<{ id: ElementId }>(
          `WITH RECURSIVE within (id, element_type) AS (
             SELECT id, element_type FROM elements WHERE id = ? UNION
             SELECT elements.id, elements.element_type FROM within
             JOIN elements ON parent_id = within.id AND state != 'DELETED')
           SELECT id FROM within WHERE element_type = 'BOARD'`,
          id,
        )
        .map((row) => row.id),

    /** The people and links that may read the element, or a board within it, by an entry there. */
    getNamedWithin: (id: ElementId) =>
      db
        .all<{ aclId: string }>(
          `WITH RECURSIVE within (id, element_type) AS (
             SELECT id, element_type FROM elements WHERE id = ? UNION
             SELECT elements.id, elements.element_type FROM within JOIN elements ON parent_id = within.id)
           SELECT DISTINCT acl_id AS aclId FROM within CROSS JOIN acl_entries ON board_id = within.id
           WHERE element_type = 'BOARD' AND value > 0 AND value & ?`,
          ...[id, ACCESS_BITS.READ],
        )
        .map(({ aclId }) => aclId),

    /** The boards whose own access list has an entry for the holder, a block included. */
    getBoardIdsNaming: (aclId: string) =>
      db
        .all<{ id: ElementId }>(
          'SELECT id FROM readable_elements WHERE id IN (SELECT board_id FROM acl_entries WHERE acl_id = ?)',
          aclId,
        )
        .map(({ id }) => id),

    /** The boards whose own access list gives the user a right, the user's own first. */
    getBoardIdsGrantedTo: (userId: string) =>
      db
        .all<{ id: ElementId }>(
          'SELECT board_id AS id FROM acl_entries WHERE acl_id = ? AND value > 0 ORDER BY value DESC, id',
          userId,
        )
        .map(({ id }) => id),
  };
}

export type ElementStore = ReturnType<typeof createElementStore>;
