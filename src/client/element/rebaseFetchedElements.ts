import { groupBy, pick, pickBy } from 'es-toolkit';
import type { ElementsResponse } from '#common/api/elementsApi.ts';
import type { ImQVElement, ImQVElementMap, QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { getContentKeys, getElementType, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';
import type { Write } from './remoteWrites.ts';

type FetchedElement = Partial<QVElement>;

const getChangedFields = <Fields extends object>(before: Fields | undefined, now: Fields | undefined) =>
  pickBy({ ...now }, (value, key) => !deepEqual(value, before?.[key as keyof Fields])) as Partial<Fields>;

function withChangesSince(fetched: FetchedElement, beforeRecord: ImQVElement, nowRecord: ImQVElement): FetchedElement {
  const before = toPlainElement(beforeRecord);
  const now = toPlainElement(nowRecord);
  return {
    ...fetched,
    ...getChangedFields(before, now),
    content: { ...fetched.content, ...getChangedFields(before.content, now.content) },
    meta: { ...fetched.meta, ...getChangedFields(before.meta, now.meta) },
  };
}

const isWhole = (element: ImQVElement) => !isSkeleton(getElementType(element)) && !!getLocation(element);

/** When the service read the records that stand in the store just as an answer brought them. */
const readTimes = new WeakMap<ImQVElement, number>();

/** Call once the rebased `records` are in the store, so that a newer answer still under way can replace them. */
export function noteLoadedAnswer(
  fetched: ElementsResponse['elements'],
  records: FetchedElement[],
  held: ImQVElementMap,
  fetchedTime = Number.POSITIVE_INFINITY,
) {
  const loaded = new Set(records);
  for (const [id, element] of Object.entries(fetched)) {
    const record = held.get(id);
    if (record && loaded.has(element) && !isSkeleton(element.elementType)) readTimes.set(record, fetchedTime);
  }
}

/** The fetched element with the fields that were written meanwhile, which are newer in the store. */
function withWrites(fetched: FetchedElement, nowRecord: ImQVElement, writes: readonly Write[]): FetchedElement {
  const now = toPlainElement(nowRecord);
  const keys = writes.flatMap(({ changes }) => getContentKeys(changes));
  return {
    ...fetched,
    ...(writes.some(({ location }) => location) && { location: now.location }),
    content: { ...fetched.content, ...pick(now.content ?? {}, keys) },
  };
}

/**
 * An answer shows the elements as they were when the service read them. What happened to them in the store while the
 * request was under way is newer and will not come again, so it is laid over the answer.
 */
export function rebaseFetchedElements(
  fetched: ElementsResponse['elements'],
  heldBefore: ImQVElementMap,
  heldNow: ImQVElementMap,
  fetchedTime = 0,
  remoteWrites: readonly Write[] = [],
): FetchedElement[] {
  const writesById = groupBy(remoteWrites, ({ id }) => id);
  return Object.entries(fetched).flatMap(([id, answered]) => {
    const before = heldBefore.get(id);
    const now = heldNow.get(id);
    const writes = writesById[id];
    const element = writes && now && isWhole(now) ? withWrites(answered, now, writes) : answered;
    if (before === now || isSkeleton(element.elementType)) return element;
    if (!now) return [];
    if (!isWhole(now) || (readTimes.get(now) ?? fetchedTime) < fetchedTime) return element;
    // An element that was created or loaded meanwhile has no earlier state to compare with.
    if (!before || !isWhole(before)) return [];
    return withChangesSince(element, before, now);
  });
}
