import { compact, groupBy, pick, pickBy } from 'es-toolkit';
import type { ElementsResponse } from '#common/api/elementsApi.ts';
import type { ElementContent, ImQVElement, ImQVElementMap, QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import {
  getContentKeys,
  getElementId,
  getElementType,
  getLocation,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { mergeTables } from '#common/table/mergeTables.ts';
import { mendTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableWidth } from '#common/table/tableDataUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';
import type { Write } from './remoteWrites.ts';

type FetchedElement = Partial<QVElement>;

/** The fields that are in none of the former states as they are now. */
const getChangedFields = <Fields extends object>(former: (Fields | undefined)[], now: Fields | undefined) =>
  pickBy({ ...now }, (value, key) =>
    former.every((state) => !state || !deepEqual(value, state[key as keyof Fields])),
  ) as Partial<Fields>;

/** Of a table only some cells are written at a time. The others may be older than those of the answer. */
function withMergedTable(
  changes: ElementContent,
  answered: ElementContent | undefined,
  former: (ElementContent | undefined)[],
) {
  const [written, current, ...bases] = [changes, answered, ...former].map((content) =>
    content?.tableContent ? mendTable(content.tableContent) : undefined,
  );
  if (!written || !current) return changes;
  // As with fields, a cell has changed if it stands in none of the former states as it is now.
  const tableContent = compact(bases).reduce((changed, base) => mergeTables(base, changed, current), written);
  return { ...changes, tableContent, width: getTableWidth(tableContent) };
}

function withChangesSince(
  fetched: FetchedElement,
  former: (FetchedElement | undefined)[],
  nowRecord: ImQVElement,
): FetchedElement {
  const now = toPlainElement(nowRecord);
  const getFormer = <Key extends 'content' | 'meta'>(key: Key) => former.map((state) => state && (state[key] ?? {}));
  const changes = getChangedFields(getFormer('content'), now.content);
  return {
    ...fetched,
    ...getChangedFields(former, now),
    content: { ...fetched.content, ...withMergedTable(changes, fetched.content, getFormer('content')) },
    meta: { ...fetched.meta, ...getChangedFields(getFormer('meta'), now.meta) },
  };
}

/** A home board lies nowhere. */
const isWhole = (element: ImQVElement) =>
  !isSkeleton(getElementType(element)) && (!!getLocation(element) || isRootBoardElement(element));

/** When the service read the records that stand in the store just as an answer brought them. */
const readTimes = new WeakMap<ImQVElement, number>();

/** The answers over which this window's changes were laid, by the records in the store that came of it. */
const rebasedAnswers = new WeakMap<ImQVElement, { answer: FetchedElement; fetchedTime: number }>();

/** Not every answer says when it was read. */
const isNewer = (time = 0, fetchedTime: number) => Number.isFinite(time) && fetchedTime > 0 && time > fetchedTime;

/** Call once the rebased `records` are in the store, so that a newer answer still under way can replace them. */
export function noteLoadedAnswer(
  fetched: ElementsResponse['elements'],
  records: FetchedElement[],
  held: ImQVElementMap,
  fetchedTime = Number.POSITIVE_INFINITY,
) {
  const loaded = new Set(records);
  const loadedIds = new Set(records.map(getElementId));
  for (const [id, element] of Object.entries(fetched)) {
    const record = held.get(id);
    if (!record || isSkeleton(element.elementType)) continue;
    if (loaded.has(element)) readTimes.set(record, fetchedTime);
    else if (loadedIds.has(id)) rebasedAnswers.set(record, { answer: element, fetchedTime });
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
    const rebased = rebasedAnswers.get(now);
    // Answers can overtake each other. An edit that was undone meanwhile looks like none, so an older one would bring it back.
    if (isNewer(readTimes.get(now) ?? rebased?.fetchedTime, fetchedTime)) return [];
    // An element that was created or loaded meanwhile has no earlier state to compare with.
    if (!before || !isWhole(before)) return [];
    // What an older answer has brought meanwhile is no change of this window's either.
    return withChangesSince(element, [toPlainElement(before), rebased?.answer], now);
  });
}
