import { isImmutable } from 'immutable';
import type { ElementLike, QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { ELEMENTS_LOAD, ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';

/** A list or a map by id, plain or persistent. */
type ElementCollection = { values(): Iterable<ElementLike> } | Record<string, ElementLike>;

const valuesOf = (elements: ElementCollection): Iterable<ElementLike> =>
  typeof elements.values === 'function' ? elements.values() : Object.values(elements);

/** The action always holds plain records by id, as it will after crossing to the shell. */
export function loadElements(collection: ElementCollection) {
  const elements: Record<string, Partial<QVElement>> = {};
  for (const element of valuesOf(collection)) {
    const id = getElementId(element);
    if (id) elements[id] = isImmutable(element) ? toPlainElement(element) : element;
  }
  return { type: ELEMENTS_LOAD, elements } as const;
}
export type ElementsLoadAction = ReturnType<typeof loadElements>;

/** Drops records from memory only; the service keeps them. */
export const elementsPurge = (elementIds: string[], boardIds: string[]) =>
  ({ type: ELEMENTS_PURGE, elementIds, boardIds }) as const;
export type ElementsPurgeAction = ReturnType<typeof elementsPurge>;

export type ElementLoadAction = ElementsLoadAction | ElementsPurgeAction;
