import { isString, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** The elements that have been deleted, so that nobody will find their new texts. What lies in the trash can come back. */
export function findBuriedIds(elements: ElementStore, action: AppAction): ElementId[] {
  // A changed comment need not name its thread.
  const ids = uniq(getWrittenTexts(action).map(({ id }) => id)).filter(isString);
  return ids.filter((id) => elements.getRow(id)?.state === 'DELETED');
}
