import { setImmediate as nextTurn } from 'node:timers/promises';
import { pick } from 'es-toolkit';
import type { ElementId } from '#common/elements/elementModel.ts';
import { logFailure } from '../../backgroundWork.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { saveAndPublish } from './saveAndPublish.ts';

type Context = Pick<ServiceContext, 'db' | 'elements' | 'publisher'>;

/** Far more than are ever on their way at once. */
const MAX_WAITING = 100_000;

/** A picture counts once it has its smaller copies, so that each is made only once. */
const hasUpload = ({ content: { image, file } = {} }: StoredElement) => !!(file || image?.regular || image?.hasError);

/**
 * An element can be copied while its file is on its way, and the copy goes to a board that the sender's window does not
 * know. It gets the file as soon as the first one has it. Answers the function that stops that.
 */
export function startFillingCopies(context: Context) {
  const { db, elements } = context;
  /** The elements that wait for each upload, the one for which it was begun first. */
  const places = new Map<string, Set<ElementId>>();
  /** The upload that each of them waits for. An element can be given any number, one after the other. */
  const uploadIds = new Map<ElementId, string>();
  let isStopped = false;

  function forgetPlace(id: ElementId) {
    const uploadId = uploadIds.get(id) ?? '';
    const ids = places.get(uploadId);
    uploadIds.delete(id);
    ids?.delete(id);
    if (ids?.size === 0) places.delete(uploadId);
  }

  function notePlace(uploadId: string, id: ElementId) {
    if (uploadIds.get(id) === uploadId) return;
    forgetPlace(id);
    const [oldestId = ''] = uploadIds.keys();
    if (uploadIds.size >= MAX_WAITING) forgetPlace(oldestId);
    uploadIds.set(id, uploadId);
    places.set(uploadId, (places.get(uploadId) ?? new Set()).add(id));
  }

  async function fill(uploadId: string, ids: Iterable<ElementId>, { content = {} }: StoredElement) {
    for (const id of ids) {
      // The save that called for this may still be rolled back. And there may be any number of copies.
      await nextTurn();
      const copy = isStopped ? undefined : elements.get(id);
      if (!copy || isDeleted(copy) || copy.content?.uploadId !== uploadId) continue;
      if (copy.content.image || copy.content.file) continue;
      saveAndPublish(context, copy, pick(content, ['image', 'file', 'uploadedTime', 'previewReady']));
    }
  }

  elements.onSave((element) => {
    const uploadId = element.content?.uploadId;
    if (!uploadId) return;
    if (!hasUpload(element)) return notePlace(uploadId, element._id);
    const ids = places.get(uploadId);
    // Only one that has waited for the upload fills others: whoever knows the id of an old upload gets nothing by it.
    if (!ids?.has(element._id)) return;
    const [firstId = ''] = ids;
    forgetPlace(element._id);
    // Everybody who sees an element that waits knows the id, too, and could have others filled with a file of theirs.
    if (elements.get(firstId)?.meta?.creator !== element.meta?.creator) return;
    places.delete(uploadId);
    for (const id of ids) uploadIds.delete(id);
    void fill(uploadId, ids, element).catch((error) => logFailure('A picture got no copies', error));
  });
  const waiting = db.all<{ id: ElementId; uploadId: string }>(
    `SELECT id, record ->> '$.content.uploadId' AS uploadId
     FROM element_facts CROSS JOIN readable_elements ON id = element_id WHERE is_unfinished = 1 AND instr(record, '"uploadId":"') AND state != 'DELETED' AND uploadId IS NOT NULL
     AND coalesce(record ->> '$.content.image.regular', record ->> '$.content.image.hasError', record ->> '$.content.file') IS NULL
     ORDER BY (SELECT min(edits.id) FROM edits WHERE edits.element_id = readable_elements.id AND instr(fields, '"uploadId"')) NULLS LAST`,
  );
  for (const { id, uploadId } of waiting) notePlace(uploadId, id);

  return () => {
    isStopped = true;
  };
}
