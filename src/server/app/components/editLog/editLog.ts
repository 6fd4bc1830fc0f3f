import type { ElementId } from '#common/elements/elementModel.ts';
import type { Edit } from '#common/elements/utils/describeEdits.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import type { Database } from '../../../database/database.ts';

/** Who makes a change: a window, and in it the step that an undo takes back. */
export type Maker = { userId: string; clientId?: string; step?: number; isReplay?: boolean };

/** What stood where something has been written: by content field, or by the name of a cell. */
export type Replaced = Record<string, unknown>;

/** In characters. Larger values are not kept a second time. */
const MAX_REPLACED = 2000;

/** For so long a window can stay open, and its last steps be undone by what was noted of them. */
const LIFETIME = 30 * DAY;

/** Which edits have been stored, in their order: no window's clock counts. */
export const createEditLog = (db: Database) => {
  /** The last that is known of the step in the element. An undo and a redo of it count too. */
  const findLast = (id: ElementId, { userId, clientId, step }: Maker) =>
    db.get<{ last: number | null }>(
      'SELECT max(id) AS last FROM edits WHERE element_id = ? AND user_id = ? AND client_id = ? AND step = ?',
      ...[id, userId, clientId ?? '', step ?? -1],
    )?.last ?? undefined;

  return {
    add({ userId, clientId, step, isReplay }: Maker, { id, fields, isWork }: Edit, replaced: Replaced = {}) {
      const former = JSON.stringify(replaced);
      db.run(
        `INSERT INTO edits (element_id, user_id, client_id, step, fields, is_work, replaced, is_replay, time)
         VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[id, userId, clientId ?? '', step ?? null, JSON.stringify(fields), Number(isWork)],
        ...[former.length > 2 && former.length <= MAX_REPLACED ? former : null, Number(isReplay === true), Date.now()],
      );
    },

    /** What stood in the element before the step, or before it was last taken back or repeated. */
    getReplaced(id: ElementId, { userId, clientId, step }: Maker): Replaced {
      const rows = db.all<{ replaced: string }>(
        `WITH own AS (SELECT * FROM edits WHERE element_id = ? AND user_id = ? AND client_id = ? AND step = ?)
         SELECT replaced FROM own
         WHERE replaced IS NOT NULL AND id >= coalesce((SELECT max(id) FROM own WHERE is_replay), 0) ORDER BY id DESC`,
        ...[id, userId, clientId ?? '', step ?? -1],
      );
      // Of several edits in one step, the first has found what was there before it.
      return Object.assign({}, ...rows.map((row) => JSON.parse(row.replaced)));
    },

    /** What other windows have written into the element since the step. Nothing for a step that is not known. */
    getWrittenSince(id: ElementId, maker: Maker): ReadonlySet<string> | undefined {
      const last = findLast(id, maker);
      if (last === undefined) return undefined;
      const rows = db.all<{ field: string }>(
        `SELECT DISTINCT value AS field FROM edits, json_each(fields)
         WHERE element_id = ? AND edits.id > ? AND (user_id != ? OR client_id != ?)`,
        ...[id, last, maker.userId, maker.clientId ?? ''],
      );
      return new Set(rows.map(({ field }) => field));
    },

    /** Who else has put something into the element, or into what lies in it, since the step; ever, if that is not known. */
    getWorkSince: (id: ElementId, maker: Maker) =>
      db.all<{ id: ElementId; userId: string }>(
        `WITH RECURSIVE within (id) AS (
           SELECT ?1 UNION SELECT elements.id FROM within JOIN elements ON parent_id = within.id)
         SELECT DISTINCT element_id AS id, user_id AS userId FROM within JOIN edits ON element_id = within.id
         WHERE edits.id > ?2 AND is_work AND user_id != ?3`,
        ...[id, findLast(id, maker) ?? 0, maker.userId],
      ),

    removeAllOf: (userId: string) => db.run('DELETE FROM edits WHERE user_id = ?', userId),
    forgetOld: () => db.run('DELETE FROM edits WHERE time < ?', Date.now() - LIFETIME),
  };
};

export type EditLog = ReturnType<typeof createEditLog>;
