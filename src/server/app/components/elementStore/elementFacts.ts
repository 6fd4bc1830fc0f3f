import { isEqual } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isElementInList, isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { getPosition, getScore } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Database } from '#server/database/database.ts';
import type { StoredElement } from './elementRows.ts';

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

/** Whether a file may still be on its way, or its smaller copies and its preview. */
const isWaitingForFile = ({ content: { image, file, uploadId } = {} }: StoredElement) =>
  !image?.regular && !!(image?.original || file?.url || uploadId);

/** What is asked of many elements at once: to read all their records for it would hold everybody up. */
export function createElementFacts(db: Database) {
  const getFacts = (id: ElementId) =>
    db.get<Facts>(`SELECT weight, ${FACTS} FROM element_facts WHERE element_id = ?`, id);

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
    const { last_editor } = facts;
    // Most edits change none of what the indexes hold.
    if (stored && isEqual({ ...stored, weight, last_editor }, facts)) {
      if (stored.weight !== weight || stored.last_editor !== last_editor)
        db.run('UPDATE element_facts SET weight = ?, last_editor = ? WHERE element_id = ?', weight, last_editor, _id);
    } else
      db.run(
        `INSERT OR REPLACE INTO element_facts (element_id, weight, ${FACTS}) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`,
        ...[_id, ...Object.values(facts)],
      );
  }

  return { getFacts, noteFacts };
}
