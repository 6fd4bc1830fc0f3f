import { isString, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { type PermissionHolder, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** The elements that have been deleted, so that nobody will find their new texts. What lies in the trash can come back. */
export function findBuriedIds(elements: ElementStore, action: AppAction, writer: PermissionHolder): ElementId[] {
  // A changed comment need not name its thread.
  const ids = uniq(getWrittenTexts(action).map(({ id }) => id)).filter(isString);
  // What is sent again, or changes nothing, has not shown any right.
  const mayKnow = (id: ElementId) => canRead(resolvePermission(elements.get, id, writer));
  return ids.filter((id) => elements.getRow(id)?.state === 'DELETED' && mayKnow(id));
}
