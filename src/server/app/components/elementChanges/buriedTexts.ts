import { isString, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { isLostInTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { type PermissionHolder, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { getPath } from '../elementStore/elementPath.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** What lies in the trash can come back, if the trash lists it. */
function isBuried(elements: ElementStore, id: ElementId) {
  const state = elements.getRow(id)?.state;
  const path = state === 'TRASHED' ? getPath(elements, id).map(elements.get) : [];
  return state === 'DELETED' || path.some((element) => isLostInTrash(element) && isElementInTrashSection(element));
}

/** The elements whose new texts nobody will find. */
export function findBuriedIds(elements: ElementStore, action: AppAction, writer: PermissionHolder): ElementId[] {
  // A changed comment need not name its thread.
  const ids = uniq(getWrittenTexts(action).map(({ id }) => id)).filter(isString);
  // What is sent again, or changes nothing, has not shown any right.
  const mayKnow = (id: ElementId) => canRead(resolvePermission(elements.get, id, writer));
  return ids.filter((id) => isBuried(elements, id) && mayKnow(id));
}
