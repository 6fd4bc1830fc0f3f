import { pickBy } from 'es-toolkit';
import type { ElementsResponse } from '#common/api/elementsApi.ts';
import type { ImQVElement, ImQVElementMap, QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { getElementType, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { isSkeleton } from '#common/elements/utils/elementTypeUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';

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

/**
 * An answer shows the elements as they were when the service read them. What happened to them in the store while the
 * request was under way is newer and will not come again, so it is laid over the answer.
 */
export function rebaseFetchedElements(
  fetched: ElementsResponse['elements'],
  heldBefore: ImQVElementMap,
  heldNow: ImQVElementMap,
): FetchedElement[] {
  return Object.entries(fetched).flatMap(([id, element]) => {
    const before = heldBefore.get(id);
    const now = heldNow.get(id);
    if (before === now || isSkeleton(element.elementType)) return element;
    if (!now) return [];
    if (!isWhole(now)) return element;
    // Created or loaded meanwhile.
    if (!before || !isWhole(before)) return [];
    return withChangesSince(element, before, now);
  });
}
