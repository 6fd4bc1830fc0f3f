import { isImmutable } from 'immutable';
import type { ElementForceLoadAction, ElementUpdateAclAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_FORCE_LOAD, ELEMENT_UPDATE_ACL } from '#common/elements/elementConstants.ts';
import type { ElementAcl, ElementLike, QVElement } from '#common/elements/elementModel.ts';
import { toPlainElement } from '#common/elements/elementRecord.ts';
import { ELEMENTS_LOAD, ELEMENTS_PURGE } from '#common/elements/elementsConstants.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';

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
type ElementsPurgeAction = ReturnType<typeof elementsPurge>;

export type ElementLoadAction = ElementsLoadAction | ElementsPurgeAction;

/** Has a board fetched anew: here, and with `sync` in every client that shows it. */
export const forceLoadElement = ({ id, sync = false }: { id: string; sync?: boolean }): ElementForceLoadAction => ({
  type: ELEMENT_FORCE_LOAD,
  id,
  sync,
});

/** Takes over an access list that the service has answered. Never sent: access is changed by HTTP. */
export const updateElementAcl = ({ id, acl }: { id: string; acl: ElementAcl }): ElementUpdateAclAction => ({
  type: ELEMENT_UPDATE_ACL,
  id,
  acl,
  timestamp: getCurrentTime(),
});
