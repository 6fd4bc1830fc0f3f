import { debounce, noop } from 'es-toolkit';
import { CacheOperationType } from '#client/cache/utils/cacheOperationTypes.ts';
import { KEPT_PICTURES } from '#client/utils/services/keptPictures.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { isLocationInTrash } from '#common/elements/utils/elementLocationUtils.ts';
import { parseStoredFileUrl } from '#common/files/storedFileUrls.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import {
  type MessageToWorker,
  type PersistenceLayerAction,
  PersistenceLayerMessageType,
} from '../utils/persistenceLayerCommunicationTypes.ts';
import type { ElementDatabase } from './elementWriter.ts';

/** After the last change. All that somebody waits for has come by then. */
const QUIET_TIME = 10 * SECOND;

/** In bytes. */
const MAX_SIZE = 50e6;

const getPicture = ({ content, location }: QVElement) =>
  isLocationInTrash(location) ? undefined : parseStoredFileUrl(content?.image?.regular)?.path;

/**
 * Keeps small copies of the stored elements' pictures, which a start without a connection could not show otherwise. They
 * go with their elements, and all at once when unsent work needs the room (`deviceShelf`).
 */
export function createPictureKeeper({ getAllElementsInBatchesFromQvObjectsIdb }: ElementDatabase) {
  /** What is kept, by the ids of the elements. */
  let kept = new Map<string, string>();
  let filesOrigin = '';
  let hasBegun = false;
  let lastRound = 0;

  async function findPictures() {
    const found = new Map<string, string>();
    await getAllElementsInBatchesFromQvObjectsIdb((batch) => {
      for (const element of batch) {
        const path = getPicture(element);
        if (element._id && path) found.set(element._id, path);
      }
    });
    return found;
  }

  /** Answers the size. */
  async function keep(cache: Cache, path: string) {
    const known = await cache.match(path);
    if (known) return Number(known.headers.get('Content-Length'));
    const answer = await fetch(filesOrigin + path, { priority: 'low', headers: { Accept: 'image/*' } });
    if (!answer.ok) return 0;
    const picture = await answer.blob();
    await cache.put(path, new Response(picture, { headers: { 'Content-Length': String(picture.size) } }));
    return picture.size;
  }

  async function bringUpToDate() {
    const round = ++lastRound;
    const isThere = () => caches.has(KEPT_PICTURES);
    const isDue = async () => round === lastRound && (!hasBegun || (await isThere()));
    const found = await findPictures();
    if (!(await isDue()) || (found.size === 0 && !(await isThere()))) return;

    const cache = await caches.open(KEPT_PICTURES);
    hasBegun = true;
    const paths = new Set([...found.values()].reverse());
    for (const { url } of await cache.keys()) if (!paths.has(new URL(url).pathname)) await cache.delete(url);
    let room = MAX_SIZE;
    // The ids of new elements come last, and their pictures first.
    for (const path of paths) {
      if (!(await isDue())) return;
      if (room > 0) room -= await keep(cache, path);
      else await cache.delete(path);
    }
    kept = found;
  }

  // On a broken line, the next change of an element whose picture is missing brings the next round.
  const bringUpToDateLater = debounce(() => void bringUpToDate().catch(noop), QUIET_TIME);

  function noteAction(action: PersistenceLayerAction) {
    switch (action.type) {
      case CacheOperationType.AddElements:
        if (action.elements.some((element) => kept.get(element._id ?? '') !== getPicture(element)))
          bringUpToDateLater();
        break;
      case CacheOperationType.RemoveElements:
        if (action.elementIds.some((id) => kept.has(id))) bringUpToDateLater();
        break;
      case CacheOperationType.ClearElements:
        lastRound += 1;
        kept = new Map();
        hasBegun = false;
    }
  }

  return function handleMessage(message: MessageToWorker) {
    if (!globalThis.caches) return;
    if (message.type === PersistenceLayerMessageType.ACTION) noteAction(message.payload);
    if (message.type !== PersistenceLayerMessageType.INITIALISE_WORKER) return;
    filesOrigin = message.payload.filesOrigin ?? '';
    bringUpToDateLater();
  };
}
