import { isElementId } from '#common/uid/idValidator.ts';

/** Reads an element's id from a typed text. */
export function readElementId(typed = '') {
  const id = typed.trim();
  if (!isElementId(id)) throw new Error(`Not a valid element Id: ${id}`);
  return id;
}
