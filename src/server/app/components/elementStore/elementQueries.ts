import type { ElementId } from '#common/elements/elementModel.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import type { Database } from '#server/database/database.ts';
import {
  COLUMNS,
  type ElementRow,
  type ElementRows,
  type ElementState,
  parseElement,
  SELECT_ROWS,
} from './elementRows.ts';
import { IN_ANY_STATE, NOT_DELETED, toFrame, toFrameAndClones } from './frame.ts';

/** The record without its long fields, as JSON text. */
const OUTLINE = `json_set(record, '$.content', json((
  SELECT json_group_object(key, json(CASE
    WHEN type IN ('object', 'array') THEN value WHEN type IN ('null', 'true', 'false') THEN type ELSE json_quote(value) END))
  FROM json_each(record, '$.content') WHERE type = 'null' OR octet_length(value) < 10000)))`;

/** A deleted element goes along in a tenth of the time that any other takes, and so it counts for a tenth. */
const COUNT = "total(iif(state = 'DELETED', 0.1, 1))";

/** What is asked of many elements at once, or of one without the rest of its record. */
export function createElementQueries(db: Database, { getRows, withLateJson }: ElementRows) {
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

  return {
    getAllChildren,
    getChildren,
    getLastScore,

    /** How much lies in the element at any depth. */
    countWithin: (id: ElementId, state = IN_ANY_STATE) =>
      db.get<{ count: number }>(
        `WITH ${toFrame(state)}, boards AS (SELECT id FROM frame WHERE element_type = 'BOARD')
         SELECT (SELECT ${COUNT} FROM boards CROSS JOIN elements ON board_id = boards.id AND ${state}) +
           (SELECT ${COUNT} FROM frame CROSS JOIN elements USING (id) WHERE id != ?2 AND board_id NOT IN boards) AS count`,
        ...[JSON.stringify([id]), id],
      )?.count ?? 0,

    /** How much of that lies on no board. `isOpened` counts what lies on the element itself, too. */
    countOffBoards: (id: ElementId, isOpened = false) =>
      db.get<{ count: number }>(
        `WITH RECURSIVE listed (id, element_type, state) AS (
           SELECT id, element_type, state FROM elements WHERE id = ?1 UNION
           SELECT elements.id, elements.element_type, elements.state
           FROM listed CROSS JOIN elements ON parent_id = listed.id
           WHERE listed.element_type != 'BOARD' OR (?2 AND listed.id = ?1))
         SELECT ${COUNT} AS count FROM listed WHERE id != ?1`,
        ...[id, isOpened ? 1 : 0],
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

    /** Some of what lies directly in the element and is not deleted, its trash included. */
    getSomeChildren: (id: ElementId, count: number) =>
      getRows(`${SELECT_ROWS} WHERE parent_id = ? AND ${NOT_DELETED} LIMIT ?`, id, count).map(parseElement),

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
        `WITH ${toFrame(NOT_DELETED)}
         ${SELECT_ROWS} WHERE id IN (SELECT id FROM frame WHERE element_type = 'BOARD') AND state != 'DELETED'`,
        JSON.stringify(ids),
      ).map(parseElement),

    /** The boards within the elements, themselves included, to which a shortcut leads that does not lie within them. */
    getBoardsWithShortcutsFromOutside: (ids: ElementId[]) =>
      getRows(
        `WITH ${toFrame(NOT_DELETED)}, boards AS (SELECT id FROM frame WHERE element_type = 'BOARD')
         ${SELECT_ROWS} WHERE id IN (
           SELECT link_to FROM elements
           WHERE link_to IN boards AND element_type = 'ALIAS' AND state = 'PRESENT'
             AND board_id NOT IN boards AND id NOT IN (SELECT id FROM frame))`,
        JSON.stringify(ids),
      ).map(parseElement),

    /** The boards on which clones of the element lie that are not deleted. One element can have very many. */
    getCloneBoards: (id: ElementId) =>
      db.all<{ boardId: ElementId | null; state: ElementState }>(
        `SELECT DISTINCT board_id AS boardId, state FROM elements
         WHERE link_to = ? AND element_type = 'CLONE' AND state != 'DELETED'`,
        id,
      ),

    getTrashedClones: (id: ElementId) =>
      db.all<{ id: ElementId; boardId: ElementId }>(
        `SELECT id, board_id AS boardId FROM elements
         WHERE link_to = ? AND element_type = 'CLONE' AND state = 'TRASHED' AND board_id IS NOT NULL`,
        id,
      ),

    /** The originals of the clones that lie in the element at any depth, the element included. */
    getOriginalIdsWithin: (id: ElementId) =>
      db
        .all<{ id: ElementId }>(
          `WITH ${toFrameAndClones(NOT_DELETED)} SELECT DISTINCT link_to AS id FROM clones WHERE link_to IS NOT NULL`,
          JSON.stringify([id]),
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

    /** The boards within the element, itself included; those that are deleted only `IN_ANY_STATE`. */
    getBoardIdsWithin: (id: ElementId, state = NOT_DELETED) =>
      db
        .all<{ id: ElementId }>(
          `WITH ${toFrame(state)} SELECT id FROM frame WHERE element_type = 'BOARD'`,
          JSON.stringify([id]),
        )
        .map((row) => row.id),

    /** The people and links that may read the element, or a board within it, by an entry there. */
    getNamedWithin: (id: ElementId) =>
      db
        .all<{ aclId: string }>(
          `WITH ${toFrame(IN_ANY_STATE)}
           SELECT DISTINCT acl_id AS aclId FROM frame CROSS JOIN acl_entries ON board_id = frame.id
           WHERE element_type = 'BOARD' AND value > 0 AND value & ?2`,
          ...[JSON.stringify([id]), ACCESS_BITS.READ],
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
