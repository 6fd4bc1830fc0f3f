import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementId, QVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getBoardIdFromTrashId, isElementInList } from '#common/elements/utils/elementLocationUtils.ts';
import { getScore } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isCommentThread, isContainerType } from '#common/elements/utils/elementTypeUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import type { Clock } from '../../../database/clock.ts';
import type { Database } from '../../../database/database.ts';
import { badRequest } from '../../http/refusals.ts';
import { createBoardRoom, getContentKind, getElementLength } from './boardRoom.ts';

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
  /** The record as JSON text: large boards are answered without being parsed. */
  json: string;
};

const MAX_HELD_CONTAINERS = 5000;

/** In characters, as many as in ten books. A record is read and written whole at each edit, while everybody waits. */
export const MAX_RECORD_LENGTH = 16e6;

const COLUMNS = `id, element_type AS elementType, board_id AS boardId, state, link_to AS linkTo,
  changed_at AS changedAt`;
const SELECT_ROWS = `SELECT ${COLUMNS}, record AS json FROM readable_elements`;

export const parseElement = (row: ElementRow): StoredElement => JSON.parse(row.json);

export const isDeleted = (element: StoredElement) => element.location?.section === BoardSection.DELETED;

export function createElementStore(db: Database, getTime: Clock, room = createBoardRoom(db)) {
  const saveListeners: ((element: StoredElement) => void)[] = [];
  let readLength = 0;

  function getJson(id: ElementId) {
    const json = db.get<Pick<ElementRow, 'json'>>('SELECT record AS json FROM elements WHERE id = ?', id)?.json;
    readLength += json?.length ?? 0;
    return json;
  }

  /** The record is read when somebody asks for it: that of a large table takes longer than all else about an edit. */
  const rowWithLateJson = {
    id: '',
    get json() {
      return getJson(this.id) ?? 'null';
    },
  };

  function getRow(id: ElementId): ElementRow | undefined {
    const row = db.get<Omit<ElementRow, 'json'>>(`SELECT ${COLUMNS} FROM elements WHERE id = ?`, id);
    return row && Object.assign(Object.create(rowWithLateJson), row);
  }

  /** Every right is worked out from what an element lies in, as far as the root. */
  const containers = new Map<ElementId, StoredElement>();

  /**
   * The highest score that each list has had. A list can be long, and many elements can come to its end one after the
   * other.
   */
  const lastScores = new Map<ElementId, number>();

  db.onRollback(() => {
    containers.clear();
    lastScores.clear();
  });

  /** Deleted elements are found too. */
  function get(id: ElementId): StoredElement | undefined {
    const held = containers.get(id);
    if (held) return held;
    const json = getJson(id);
    if (json === undefined) return undefined;

    const element: StoredElement = JSON.parse(json);
    if (containers.size >= MAX_HELD_CONTAINERS) containers.clear();
    if (isContainerType(element)) containers.set(id, element);
    return element;
  }

  /** Trashed and deleted children included. */
  const getChildren = (id: ElementId) => db.all<ElementRow>(`${SELECT_ROWS} WHERE parent_id = ?`, id).map(parseElement);

  const getListScore = (element: StoredElement) => (isElementInList(element) ? (getScore(element) ?? 0) : -Infinity);

  /** No element of the list has a higher one. Minus infinity for a list that has always been empty. */
  function getLastScore(parentId: ElementId) {
    const held = lastScores.get(parentId);
    if (held !== undefined) return held;
    const score = getChildren(parentId).reduce((last, child) => Math.max(last, getListScore(child)), -Infinity);
    if (lastScores.size >= MAX_HELD_CONTAINERS) lastScores.clear();
    lastScores.set(parentId, score);
    return score;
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

  const getStoredLength = (id: ElementId) =>
    db.get<{ length: number }>('SELECT octet_length(record) AS length FROM elements WHERE id = ?', id)?.length ?? 0;

  /** The comments of a thread come and go with it. */
  const getCommentsLength = ({ _id, elementType }: StoredElement) =>
    isCommentThread(elementType)
      ? (db.get<{ length: number | null }>(
          'SELECT sum(octet_length(record)) AS length FROM comments WHERE thread_id = ? AND NOT deleted',
          _id,
        )?.length ?? 0)
      : 0;

  /** Refuses what a full board would come to hold beyond what lies there. */
  function takeRoom(element: StoredElement, record: string, place: ReturnType<typeof findPlace>, before?: ElementRow) {
    const former = before?.state === 'PRESENT' ? before.boardId : null;
    const boardId = place.state === 'PRESENT' ? place.boardId : null;
    const kind = getContentKind(element.elementType);
    const length = Buffer.byteLength(record);
    const isThere = before && former === boardId && getContentKind(before.elementType) === kind;
    if (isThere) {
      const getContentLength = ({ content }: StoredElement) => JSON.stringify(content ?? {}).length;
      const isMore = () => getContentLength(element) > getContentLength(parseElement(before));
      if (boardId) room.take(boardId, kind, length - getStoredLength(element._id), isMore);
      return;
    }

    const commentsLength = getCommentsLength(element);
    if (before && former) {
      room.giveBack(former, getContentKind(before.elementType), getElementLength(getStoredLength(element._id)));
      room.giveBack(former, 'comments', commentsLength);
    }
    if (!boardId) return;
    room.take(boardId, kind, getElementLength(length));
    if (commentsLength > 0) room.take(boardId, 'comments', commentsLength);
  }

  function write(element: StoredElement, now: number) {
    const { _id: id, elementType, content } = element;
    const before = getRow(id);
    const place = findPlace(element);
    const { parentId, boardId, state } = place;
    const record = JSON.stringify(element);
    // One that has grown so large before there was a limit can still be moved and deleted.
    if (record.length > MAX_RECORD_LENGTH && (before?.json.length ?? 0) <= MAX_RECORD_LENGTH)
      throw badRequest('That is too much for one element.', 413);
    takeRoom(element, record, place, before);

    containers.delete(id);
    const linkTo = typeof content?.linkTo === 'string' ? content.linkTo : null;
    db.run(
      `INSERT OR REPLACE INTO elements (id, element_type, parent_id, board_id, state, link_to, changed_at, record)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?)`,
      ...[id, elementType, parentId, boardId, state, linkTo, now, record],
    );

    const lastScore = lastScores.get(parentId ?? '');
    if (parentId && lastScore !== undefined) lastScores.set(parentId, Math.max(lastScore, getListScore(element)));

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
      for (const child of getChildren(id)) write(child, now);
    }
  }

  return {
    get,
    getRow,
    getChildren,
    getNearestBoardId,
    getLastScore,
    /** How many characters have been read one element at a time since the service has started. */
    getReadLength: () => readLength,

    /** Stores the record whole and files what lies in it under its new board. The parent must be stored first. */
    save(element: StoredElement) {
      db.transaction(() => write(element, getTime()));
      for (const listener of saveListeners) listener(element);
    },

    /** The listener runs inside the caller's transaction, which may still be rolled back. */
    onSave: (listener: (element: StoredElement) => void) => void saveListeners.push(listener),

    /** What lies in the element at any depth, in every state. */
    getIdsWithin: (id: ElementId) =>
      db
        .all<{ id: ElementId }>(
          `WITH RECURSIVE below (id) AS (
             SELECT id FROM elements WHERE parent_id = ? UNION
             SELECT elements.id FROM below JOIN elements ON parent_id = below.id)
           SELECT id FROM below`,
          id,
        )
        .map((row) => row.id),

    /** How many elements are shown in it at any depth, counted up to a limit, and how long they are together with it. */
    measureShownWithin: (id: ElementId, limit: number) =>
      db.get<{ count: number; length: number }>(
        `WITH RECURSIVE below (id) AS (
           SELECT id FROM elements WHERE parent_id = ?1 AND state = 'PRESENT' UNION
           SELECT elements.id FROM below JOIN elements ON parent_id = below.id AND state = 'PRESENT' LIMIT ?2)
         SELECT (SELECT count(*) FROM below) AS count, sum(octet_length(record)) AS length
         FROM elements WHERE id = ?1 OR id IN below`,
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

    /** Elements that are not deleted, while what they lie in is deleted or missing. Reads the whole table. */
    getOrphans: () =>
      db
        .all<ElementRow>(
          `${SELECT_ROWS} AS child
           WHERE parent_id IS NOT NULL AND record ->> '$.location.section' != 'DELETED' AND NOT EXISTS (
             SELECT 1 FROM readable_elements WHERE id = child.parent_id AND record ->> '$.location.section' IS NOT 'DELETED')`,
        )
        .map(parseElement),

    /** What the user has made and what is on the user's boards, in every state. Reads the whole table. */
    getRowsOfUser: (userId: string) =>
      db.all<ElementRow>(
        `WITH owned AS (SELECT board_id FROM acl_entries WHERE acl_id = ?1 AND value > 0 AND value & ?2)
         ${SELECT_ROWS} WHERE id IN owned OR board_id IN owned OR record ->> '$.meta.creator' = ?1
         ORDER BY changed_at DESC`,
        ...[userId, ACCESS_BITS.OWNER],
      ),

    /** Those of the elements that are neither deleted nor in the trash. */
    getPresentIds: (ids: ElementId[]) =>
      db
        .all<{ id: ElementId }>(
          `SELECT id FROM elements WHERE id IN (SELECT value FROM json_each(?)) AND state = 'PRESENT'`,
          JSON.stringify(ids),
        )
        .map(({ id }) => id),

    /** The aliases or clones of an element, in every state. */
    getRowsLinkingTo: (id: ElementId) => db.all<ElementRow>(`${SELECT_ROWS} WHERE link_to = ?`, id),

    /** The boards within the elements, themselves included, that are not deleted. */
    getBoardsWithin: (ids: ElementId[]) =>
      db
        .all<ElementRow>(
          `WITH RECURSIVE within (id) AS (
             SELECT value FROM json_each(?) UNION
             SELECT elements.id FROM within JOIN elements ON parent_id = within.id AND state != 'DELETED')
           ${SELECT_ROWS} WHERE id IN (
             SELECT id FROM within JOIN elements USING (id) WHERE element_type = 'BOARD' AND state != 'DELETED')`,
          JSON.stringify(ids),
        )
        .map(parseElement),

    /** The boards within the elements, themselves included, to which a shortcut leads that does not lie within them. */
    getBoardsWithShortcutsFromOutside: (ids: ElementId[]) =>
      db
        .all<ElementRow>(
          `WITH RECURSIVE within (id) AS (
             SELECT value FROM json_each(?) UNION
             SELECT elements.id FROM within JOIN elements ON parent_id = within.id AND state != 'DELETED')
           ${SELECT_ROWS} WHERE element_type = 'BOARD' AND id IN (
             SELECT link_to FROM elements
             WHERE link_to IN within AND element_type = 'ALIAS' AND state = 'PRESENT' AND id NOT IN within)`,
          JSON.stringify(ids),
        )
        .map(parseElement),

    /** The boards on which clones of the element lie that are not deleted. One element can have very many. */
    getCloneBoards: (id: ElementId) =>
      db.all<{ boardId: ElementId | null; state: ElementState }>(
        `SELECT DISTINCT board_id AS boardId, state FROM elements
         WHERE link_to = ? AND element_type = 'CLONE' AND state != 'DELETED'`,
        id,
      ),

    /** The clones of the element and of what lies in it at any depth, all of them in every state. */
    getClonesWithin: (id: ElementId) =>
      db
        .all<ElementRow>(
          `WITH RECURSIVE within (id) AS (
             SELECT ? UNION SELECT elements.id FROM within JOIN elements ON parent_id = within.id)
           ${SELECT_ROWS} WHERE link_to IN within AND element_type = 'CLONE'`,
          id,
        )
        .map(parseElement),

    getRowsOnBoard: (boardId: ElementId) =>
      db.all<ElementRow>(`${SELECT_ROWS} WHERE board_id = ? AND state = 'PRESENT'`, boardId),

    /** The boards, aliases and clones on a board: everything that leads elsewhere. */
    getLeadingRowsOnBoard: (boardId: ElementId) =>
      db.all<ElementRow>(
        `${SELECT_ROWS} WHERE board_id = ? AND element_type IN ('BOARD', 'ALIAS', 'CLONE') AND state = 'PRESENT'`,
        boardId,
      ),

    /** What changed on a board or left it, in every state. A change in the very millisecond may be news, so it counts. */
    getRowsChangedSince: (boardId: ElementId, time: number) =>
      db.all<ElementRow>(
        `${SELECT_ROWS} WHERE board_id = ?1 AND changed_at >= ?2
         UNION ${SELECT_ROWS} WHERE id IN (SELECT element_id FROM departures WHERE board_id = ?1 AND left_at >= ?2)`,
        boardId,
        time,
      ),

    /** The boards whose own access list has an entry for the holder, a block included. */
    getBoardIdsNaming: (aclId: string) =>
      db
        .all<{ id: ElementId }>(
          'SELECT id FROM readable_elements WHERE id IN (SELECT board_id FROM acl_entries WHERE acl_id = ?)',
          aclId,
        )
        .map(({ id }) => id),

    /** The boards whose own access list gives the user a right. */
    getBoardIdsGrantedTo: (userId: string) =>
      db
        .all<{ id: ElementId }>('SELECT board_id AS id FROM acl_entries WHERE acl_id = ? AND value > 0', userId)
        .map(({ id }) => id),
  };
}

export type ElementStore = ReturnType<typeof createElementStore>;
