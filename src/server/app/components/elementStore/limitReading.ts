import { badRequest } from '../../http/refusals.ts';
import type { ElementStore } from './elementStore.ts';

/** In characters. No single change of the largest element comes near it. */
const MAX_READ_LENGTH = 200e6;

/** The store for one action, which may not name large elements again and again: each is read and written whole. */
export function limitReading(elements: ElementStore): ElementStore {
  const end = elements.getReadLength() + MAX_READ_LENGTH;
  return {
    ...elements,
    get(id) {
      if (elements.getReadLength() > end) throw badRequest('That is too much for one action.', 413);
      return elements.get(id);
    },
  };
}
