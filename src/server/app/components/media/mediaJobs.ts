import { setImmediate as nextTurn } from 'node:timers/promises';
import { omit } from 'es-toolkit';
import type { ElementContent, ElementId } from '#common/elements/elementModel.ts';
import { isFile, isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { getDownloadName } from '#common/files/downloadName.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { getFileIsAwaitingPreview } from '#common/files/filePreviewUtils.ts';
import { lookupTypeDefinition } from '#common/files/fileTypeUtils.ts';
import { STORAGE_PATH } from '#common/files/storedFileUrls.ts';
import { getImageTypeForElementType } from '#common/media/getImageTypeForElementType.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { attempt, logFailure } from '../../backgroundWork.ts';
import { isLackOfRoom } from '../../http/refusals.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { createSharedTurns } from '../../turns.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { isHeavyFile } from './heavyFiles.ts';
import { renderPdfPreview } from './pdfPreview.ts';
import { createImageRecord } from './renditions.ts';
import { saveAndPublish } from './saveAndPublish.ts';

type Context = Pick<ServiceContext, 'db' | 'elements' | 'storage' | 'publisher'>;

/** In bytes: the whole file is read into memory. */
const MAX_SOURCE_SIZE = 200e6;

/** Nobody waits for the slow file of one other person. */
const MAX_AT_ONCE = 2;

const PREVIEW_FAILURE = { previewError: { message: 'No preview could be made of this file' } };

/** The address of what the element still needs copies of: its picture, or else its file. */
function getPendingSource(element: StoredElement | undefined) {
  if (!element || isDeleted(element)) return undefined;
  const { image, file } = element.content ?? {};
  if (image) return image.regular || image.hasError ? undefined : image.original;
  return isFile(element) && getFileIsAwaitingPreview(element) ? file?.url : undefined;
}

const getAuthor = ({ meta }: StoredElement) => meta?.modifiedBy ?? meta?.creator ?? '';

/** Answers the copies' record, or nothing when the source is no picture after all. */
async function createCopies({ storage }: Context, element: StoredElement, source: string) {
  const { elementType, content } = element;
  const stored = storage.find(source);
  if (!stored || stored.size > MAX_SOURCE_SIZE || (await isHeavyFile(storage, stored))) return undefined;

  // The name by which the uploader reaches the service.
  const order = { person: getAuthor(element), filesOrigin: new URL(source).origin };
  try {
    if (content?.image) {
      const imageType = getImageTypeForElementType(elementType);
      return await createImageRecord(storage, storage.getPath(stored), { ...order, imageType, original: source });
    }
    const isPdf = content?.file?.type === FileType.PDF;
    const picture = isPdf ? await renderPdfPreview(await storage.read(stored)) : storage.getPath(stored);
    return await createImageRecord(storage, picture, { ...order, imageType: IMAGE_TYPES.FILE });
  } catch (error) {
    // The element stays unfinished, and has its turn again at the next start.
    if (isLackOfRoom(error)) throw error;
    console.warn(`No copies could be made of a file: ${error}`);
    return undefined;
  }
}

/** A picture that no window can show stands on its board as a file. */
function describeFailure({ storage }: Context, element: StoredElement, original: string): ElementContent {
  const stored = storage.find(original);
  if (!stored?.isHeavy || !isImage(element)) return { image: { ...element.content?.image, hasError: true } };
  const [filename, { size, contentType: mime }] = [getDownloadName(element, original), stored];
  const { type } = lookupTypeDefinition(filename);
  return { image: { original, hasError: true }, file: { filename, type, size, url: original, mime } };
}

async function completeElement(context: Context, id: ElementId) {
  const before = context.elements.get(id);
  const source = getPendingSource(before);
  if (!before || !source) return;
  const copies = await createCopies(context, before, source);

  // The element is read anew: it may have been edited meanwhile, or have got another picture.
  const element = context.elements.get(id);
  if (!element || getPendingSource(element) !== source) return;

  const { image } = element.content ?? {};
  if (!image) saveAndPublish(context, element, copies ? { image: copies, previewReady: true } : PREVIEW_FAILURE);
  else if (copies) saveAndPublish(context, element, { image: { ...image, ...copies } });
  else saveAndPublish(context, element, describeFailure(context, element, source));
}

/**
 * Gives each element that holds an upload its copies or its preview, one element of each person at a time, those first
 * that the last run left unfinished. Answers the function that stops it.
 */
export function startMediaJobs(context: Context) {
  const { db, elements, storage } = context;
  const waitingIds = new Set<ElementId>();
  const takeTurn = createSharedTurns(MAX_AT_ONCE);
  const jobs = new Set<Promise<void>>();
  let isStopped = false;

  async function run(id: ElementId) {
    // The save that called for the copies may still be rolled back.
    await nextTurn();
    waitingIds.delete(id);
    if (!isStopped) await completeElement(context, id).catch((error) => logFailure('A picture got no copies', error));
  }

  function consider(element: StoredElement | undefined) {
    if (!element || waitingIds.has(element._id) || !storage.find(getPendingSource(element))) return;
    waitingIds.add(element._id);
    const job = takeTurn(getAuthor(element), () => run(element._id));
    jobs.add(job);
    void job.then(() => jobs.delete(job));
  }

  /** What was given up before its file was ever looked at has another turn. */
  function resume(element: StoredElement | undefined) {
    const { image } = element?.content ?? {};
    const isGivenUp = image?.hasError && storage.find(image.original)?.isHeavy === null;
    if (element && isGivenUp) saveAndPublish(context, element, { image: omit(image, ['hasError']) });
    else consider(element);
  }

  elements.onSave(consider);
  const unfinished = db.all<{ id: ElementId }>(
    `SELECT id FROM element_facts CROSS JOIN readable_elements ON id = element_id WHERE is_unfinished = 1 AND instr(record, '${STORAGE_PATH}/') AND state != 'DELETED'
     AND record ->> '$.content.image.regular' IS NULL
     AND coalesce(record ->> '$.content.image.original', record ->> '$.content.file.url') IS NOT NULL`,
  );
  for (const { id } of unfinished) attempt(`Element ${id} gets no copies`, () => resume(elements.get(id)));

  return () => {
    isStopped = true;
    return Promise.all(jobs);
  };
}
