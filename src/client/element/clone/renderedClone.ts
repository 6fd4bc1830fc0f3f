import type { ImQVElement } from '#common/elements/elementModel.ts';
import { withContentChanges } from '#common/elements/elementRecord.ts';
import { getContent, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';

/** The clone as it is drawn: its original, under the clone's id, at its place and with its own content on top. */
export function getRenderedCloneElement(clone: ImQVElement, original: ImQVElement | undefined): ImQVElement {
  if (!original) return clone.set('isClone', true);

  const id = getElementId(clone);
  const record = clone.merge(original, { id, _id: id, isClone: true, location: clone.get('location') });
  return withContentChanges(record, getContent(clone) ?? {});
}
