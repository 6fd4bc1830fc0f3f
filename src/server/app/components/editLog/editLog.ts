import { isEmptyObject, memoize } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import { type Edit, PLACE, TYPE } from '#common/elements/utils/describeEdits.ts';
import type { TableCell } from '#common/table/tableTypes.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';

/** Who makes a change: a window, and in it the step that an undo takes back. */
export type Maker = { userId: string; clientId?: string; step?: number; isReplay?: boolean };

/**
 * What stood where something has been written: by content field, or by the name of a cell. What the window knows can be
 * left out, since its undo brings that along.
 */
export type Replaced = Record<string, unknown>;

/** Who has put something into an element. */
export type Work = { id: ElementId; userId: string };

/** For so long a window can stay open, and its last steps be undone by what was noted of them. */
const LIFETIME = 30 * DAY;

/** In bytes. A window soon hears of what was left out, but somebody could send any amount of it. */
const MAX_LEFT_OUT_LENGTH = 2e6;

/** Which edits have been stored, in their order: no window's clock counts. */
export const createEditLog = (db: Database) => {
  /** For each field that the step has written, the number of its last edit there. Undoing and redoing it are edits, too. */
  const findLast = (id: ElementId, { userId, clientId, step }: Maker) =>
    new Map(
      db
        .all<{ field: string; last: number }>(
          `SELECT value AS field, max(edits.id) AS last FROM edits, json_each(fields)
           WHERE element_id = ? AND user_id = ? AND client_id = ? AND step = ? GROUP BY value ORDER BY last`,
          ...[id, userId, clientId ?? '', step ?? -1],
        )
        .map(({ field, last }) => [field, last]),
    );

  /**
   * When the step has put the element where it lies, or changed its type, and who could see it before that: nobody, if the
   * step has made it. A redo that finds it there already has not.
   */
  function findPlacing(id: ElementId, { userId, clientId, step }: Maker) {
    const [{ last, reached, isMove }] = db.all<{ last: number | null; reached: string | null; isMove: number | null }>(
      `SELECT max(edits.id) AS last, reached,
         value = '${PLACE}' AND NOT total(value = '${TYPE}' AND is_work AND NOT is_replay) AS isMove
       FROM edits, json_each(fields)
       WHERE element_id = ? AND user_id = ? AND client_id = ? AND step = ?
         AND (value = '${TYPE}' OR (value = '${PLACE}' AND is_work))`,
      ...[id, userId, clientId ?? '', step ?? -1],
    );
    const readers: string[] | undefined = reached ? JSON.parse(reached) : undefined;
    return { last: last ?? 0, readers: isMove ? readers : [] };
  }

  /**
   * Who else has put something into the element, or into what lies in it, since that edit: for each board, one example. What
   * has come into it since has brought all work along that was in it. A synced copy shows what is put into its original. What
   * is older than the log is known by who has made an element, and who has changed it last.
   */
  const listWork = (id: ElementId, since: number, userId: string, isShownToo = true) =>
    db.all<Work>(
      // `CROSS` keeps the joins in this order: if they began with the log, all of that would be read.
      `WITH RECURSIVE within (id, since) AS (
         SELECT ?1, ?2 UNION SELECT elements.id, CASE WHEN EXISTS (
           SELECT 1 FROM edits, json_each(fields)
           WHERE element_id = elements.id AND edits.id > since AND is_work AND value = '${PLACE}'
         ) THEN 0 ELSE since END FROM within JOIN elements ON parent_id = within.id),
       shown AS (
         SELECT * FROM within UNION SELECT link_to, since FROM within CROSS JOIN elements USING (id)
         WHERE element_type = 'CLONE' AND ?5),
       work (element_id, user_id) AS (
         SELECT element_id, user_id FROM shown CROSS JOIN edits ON element_id = shown.id
         WHERE edits.id > since AND is_work AND user_id != ?3
         UNION SELECT element_id, value FROM within CROSS JOIN elements USING (id) CROSS JOIN element_facts ON element_id = elements.id,
           json_each(json_array(creator, iif(changed_at < ?4, last_editor, NULL)))
         WHERE since = 0 AND value != ?3)
       SELECT min(element_id) AS id, user_id AS userId FROM work CROSS JOIN elements ON id = element_id
       GROUP BY user_id, iif(element_type = 'BOARD' OR state != 'PRESENT', id, board_id)`,
      ...[id, since, userId, Date.now() - LIFETIME, Number(isShownToo)],
    );

  return {
    /** Of a move, `reached` names the people and links that open the old place, if the new one is open to others. */
    add(maker: Maker, { id, fields, isWork }: Edit, replaced: Replaced = {}, reached?: readonly string[]) {
      const { userId, clientId, step, isReplay } = maker;
      db.run(
        `INSERT INTO edits (element_id, user_id, client_id, step, fields, is_work, replaced, reached, is_replay, time)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[id, userId, clientId ?? '', step ?? null, JSON.stringify(fields), Number(isWork)],
        isEmptyObject(replaced) ? null : JSON.stringify(replaced),
        reached ? JSON.stringify(reached) : null,
        ...[Number(isReplay === true), Date.now()],
      );
    },

    /**
     * What stood in the element before the step, or before it was last taken back or repeated. Not for what the step has
     * written several times: each of its changes has replaced something else there.
     */
    getReplaced(id: ElementId, { userId, clientId, step }: Maker): Replaced {
      const rows = db.all<{ editId: number; fields: string; isReplay: number }>(
        `SELECT id AS editId, fields, is_replay AS isReplay FROM edits
         WHERE element_id = ? AND user_id = ? AND client_id = ? AND step = ? ORDER BY id`,
        ...[id, userId, clientId ?? '', step ?? -1],
      );
      const lastEditIds = new Map<string, number>();
      const counts = new Map<string, number>();
      for (const { editId, fields, isReplay } of rows) {
        for (const field of JSON.parse(fields) as string[]) {
          if (!isReplay) counts.set(field, (counts.get(field) ?? 0) + 1);
          lastEditIds.set(field, editId);
        }
      }
      // All that a step has replaced can be hundreds of megabytes.
      const readReplaced = memoize((editId: number): Replaced => {
        const row = db.get<{ replaced: string | null }>('SELECT replaced FROM edits WHERE id = ?', editId);
        return JSON.parse(row?.replaced ?? '{}');
      });
      const found = [...lastEditIds].filter(
        ([field, editId]) => counts.get(field) === 1 && field in readReplaced(editId),
      );
      return Object.fromEntries(found.map(([field, editId]) => [field, readReplaced(editId)[field]]));
    },

    /** What the user's latest changes have replaced under that name since anybody else has put the element anywhere. */
    listNotedSinceOthers: (id: ElementId, userId: string, name: string) =>
      db
        .all<{ replaced: string }>(
          `SELECT replaced FROM edits WHERE element_id = ?1 AND user_id = ?2 AND fields = ?3 AND id > (
             SELECT coalesce(max(edits.id), 0) FROM edits, json_each(fields)
             WHERE element_id = ?1 AND user_id != ?2 AND is_work AND value = '${PLACE}')
           ORDER BY id DESC LIMIT 20`,
          ...[id, userId, JSON.stringify([name])],
        )
        .map(({ replaced }) => (JSON.parse(replaced) as Replaced)[name]),

    /** What the user has lately written into cells that others had filled first. It was left out, and noted without a field. */
    listLeftOutCells: (id: ElementId, userId: string) =>
      db
        .all<{ cells: string }>(
          `SELECT replaced AS cells FROM edits WHERE id IN (
             SELECT id FROM (
               SELECT id, sum(octet_length(replaced)) OVER (ORDER BY id DESC) AS length FROM edits
               WHERE element_id = ? AND user_id = ? AND fields = '[]' AND replaced IS NOT NULL)
             WHERE length <= ?)`,
          ...[id, userId, MAX_LEFT_OUT_LENGTH],
        )
        .map(({ cells }) => JSON.parse(cells) as Record<string, TableCell>),

    /** What other windows have written into the element since the step did. Nothing for a step that is not known. */
    getWrittenSince(id: ElementId, maker: Maker): ReadonlySet<string> | undefined {
      const own = findLast(id, maker);
      const [first] = own.values();
      if (first === undefined) return undefined;
      const rows = db.all<{ field: string; written: number }>(
        `SELECT value AS field, max(edits.id) AS written FROM edits, json_each(fields)
         WHERE element_id = ? AND edits.id > ? AND (user_id != ? OR client_id != ?) GROUP BY value`,
        ...[id, first, maker.userId, maker.clientId ?? ''],
      );
      return new Set(
        rows.filter(({ field, written }) => written > (own.get(field) ?? first)).map(({ field }) => field),
      );
    },

    /** Who else has put something in since the step has placed the element or changed its type; ever, if that is not known. */
    getWorkSince: (id: ElementId, maker: Maker) => listWork(id, findPlacing(id, maker).last, maker.userId),
    /** What others have in the element. */
    getWork: (id: ElementId, maker: Maker) => listWork(id, 0, maker.userId),
    /** The same without what synced copies in it only show: that lies elsewhere. */
    getWorkInside: (id: ElementId, maker: Maker) => listWork(id, 0, maker.userId, false),
    /** Whom the element was open to before the step moved it. Nothing where that has changed nothing. */
    getReadersBefore: (id: ElementId, maker: Maker) => findPlacing(id, maker).readers,

    removeAllOf: (userId: string) => db.run('DELETE /* goes through all */ FROM edits WHERE user_id = ?', userId),
    forgetOld: () => db.run('DELETE FROM edits WHERE time < ?', Date.now() - LIFETIME),
  };
};

export type EditLog = ReturnType<typeof createEditLog>;
