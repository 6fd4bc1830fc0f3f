import { setImmediate as letOthersRun } from 'node:timers/promises';
import type { ElementId } from '#common/elements/elementModel.ts';
import { type Database, isWriteFailure } from '#server/database/database.ts';
import { logFailure } from '../../backgroundWork.ts';
import { holdBack } from '../../publisher.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { eraseElement, removeFiles } from '../admin/erasure.ts';
import { detachUnvouchedClone, reloadBoardsOf } from '../clones/detachClones.ts';
import { refreshOriginalsOf } from '../clones/hasClones.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { IN_ANY_STATE, toFrameAndClones } from '../elementStore/frame.ts';
import { getFileIds } from '../storage/fileUse.ts';

/** In ms. */
const PORTION_TIME = 30;
const PORTION_SIZE = 500;

/** `acl` is what a board gets back that is closed to everybody until nothing is left in it. */
type Chore = { id: number; kind: 'DETACH' | 'ERASE'; elementId: ElementId; acl: string | null };

const WITHIN = `WITH RECURSIVE within (id) AS (
  SELECT value FROM json_each(?) UNION SELECT elements.id FROM within JOIN elements ON parent_id = within.id)`;

/**
 * Work on any number of elements, which would hold everybody up if it were done at once. It is noted in the transaction
 * that makes it necessary, and goes on after a new start of the service.
 */
interface Chores {
  /** Has the files removed whose addresses stand in the data, unless something stored still names them. */
  noteFilesOf(data: unknown): void;
  /** Has all taken from the elements of a former user, which nobody may see any more, and from what lies in them. */
  noteErasure(ids: ElementId[], formerOwnerId: string): void;
  /** For elements that some can edit no longer: what these have cloned of them becomes plain copies. */
  noteClones(ids: ElementId[]): void;
  /** For an element that others can read by now: so they could the originals of the clones in it. */
  noteClonesWithin(id: ElementId): void;
  /** The same as `workOff`, for whoever has noted something without a context at hand. */
  wake(): void;
  /**
   * The first portion is done before it returns, unless others are under way. What is noted last comes first, and so
   * contents before their container.
   */
  workOff(context: ServiceContext): Promise<void>;
  close(): void;
}

export function createChores(db: Database): Chores {
  let isAtWork = false;
  let isClosed = false;
  let known: ServiceContext | undefined;
  /** Whether something has been noted for which nobody has called `workOff`. */
  let isAwaited = false;

  const getNext = (count: number) =>
    db.all<Chore>('SELECT id, kind, element_id AS elementId, acl FROM chores ORDER BY id DESC LIMIT ?', count);

  function noteFilesOf(data: unknown) {
    for (const id of getFileIds(JSON.stringify(data ?? null)))
      db.run('INSERT OR IGNORE INTO erased_files (id) VALUES (?)', id);
  }

  /** Adds the clones that have become plain copies to `detached`. */
  function workPartly(context: ServiceContext, detached: StoredElement[]) {
    const { elements, publisher } = context;
    const { publish, release } = holdBack(publisher);
    const changedClones: StoredElement[] = [];
    const deadline = performance.now() + PORTION_TIME;

    function detach(clone: StoredElement) {
      const clones = detachUnvouchedClone({ ...context, publish }, clone);
      detached.push(...clones);
      // The clone may have come into or out of a trash.
      changedClones.push(clone, ...clones);
    }

    function erase(element: StoredElement, acl: string | null) {
      noteFilesOf(element.content);
      eraseElement(context, { ...element, acl: acl ? JSON.parse(acl) : undefined });
      changedClones.push(element);
    }

    function doChore({ kind, elementId, acl }: Chore) {
      const element = elements.get(elementId);
      if (element && kind === 'DETACH') detach(element);
      if (element && kind === 'ERASE') erase(element, acl);
    }

    db.transaction(() => {
      for (const chore of getNext(PORTION_SIZE)) {
        try {
          db.transaction(() => doChore(chore));
        } catch (error) {
          // One malformed element must not keep the others waiting for good.
          if (isWriteFailure(error)) throw error;
          console.error(`Element ${chore.elementId} is left as it is:`, error);
        }
        db.run('DELETE FROM chores WHERE id = ?', chore.id);
        if (performance.now() > deadline) break;
      }
      refreshOriginalsOf({ elements, publish }, changedClones);
    });
    release();
  }

  async function removeErasedFiles(context: ServiceContext) {
    const ids = db.all<{ id: string }>('SELECT id FROM erased_files').map(({ id }) => id);
    if (ids.length === 0) return;
    await removeFiles(context, ids);
    if (!isClosed) db.run('DELETE FROM erased_files WHERE id IN (SELECT value FROM json_each(?))', JSON.stringify(ids));
  }

  return {
    noteFilesOf,

    noteErasure(ids, formerOwnerId) {
      db.run(
        `INSERT INTO chores (kind, element_id, acl) ${WITHIN}
         SELECT 'ERASE', id, iif(element_type = 'BOARD' AND json_valid(record), json_remove(record ->> '$.acl', ?), NULL)
         FROM within JOIN elements USING (id)`,
        ...[JSON.stringify(ids), `$."${formerOwnerId}"`],
      );
    },

    noteClones(ids) {
      db.run(
        `INSERT INTO chores (kind, element_id) ${WITHIN}
         SELECT 'DETACH', id FROM elements WHERE link_to IN within AND element_type = 'CLONE'
           AND id NOT IN (SELECT element_id FROM chores WHERE kind = 'ERASE')`,
        JSON.stringify(ids),
      );
      isAwaited = true;
    },

    noteClonesWithin(id) {
      const count = db.run(
        `INSERT INTO chores (kind, element_id)
         WITH ${toFrameAndClones(IN_ANY_STATE)} SELECT 'DETACH', id FROM clones`,
        JSON.stringify([id]),
      );
      isAwaited ||= count > 0;
    },

    wake() {
      if (known && isAwaited) void this.workOff(known);
      isAwaited = false;
    },

    async workOff(context) {
      known = context;
      if (isAtWork) return;
      isAtWork = true;
      const detached: StoredElement[] = [];
      try {
        while (!isClosed) {
          const [next] = getNext(1);
          // Once for all copies: a board may hold thousands.
          if (next?.kind !== 'DETACH')
            reloadBoardsOf({ ...context, publish: context.publisher.publish }, detached.splice(0));
          if (!next) break;
          workPartly(context, detached);
          await letOthersRun();
        }
        if (!isClosed) await removeErasedFiles(context);
      } catch (error) {
        logFailure('Work on many elements has stopped until there is more of it', error);
      } finally {
        isAtWork = false;
      }
    },

    close() {
      isClosed = true;
    },
  };
}
