import { isString, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isElementInTrashSection } from '#common/elements/utils/elementLocationUtils.ts';
import { isLostInTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { type PermissionHolder, resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { isInUse } from '../clones/cloneRows.ts';
import { isTrashOpenTo } from '../editLog/onlookers.ts';
import { getPath } from '../elementStore/elementPath.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

/** What lies in the trash can come back if the trash lists it for the writer, who may also see it in a synced copy. */
function isBuried(elements: ElementStore, id: ElementId, writer: PermissionHolder) {
  const state = elements.getRow(id)?.state;
  if (state !== 'TRASHED') return state === 'DELETED';
  const isHidden = getPath(elements, id)
    .flatMap((each) => elements.get(each) ?? [])
    .filter(isElementInTrashSection)
    .some((element) => isLostInTrash(element) || !isTrashOpenTo(elements, element, writer.userId));
  const isShownAt = (place: Parameters<typeof isInUse>[1]) =>
    isInUse(elements, place) && canRead(resolvePermission(elements.get, place.boardId, writer));
  return isHidden && !elements.getCloneBoards(id).some(isShownAt);
}

/** The elements whose new texts their writer will not find. */
export function findBuriedIds(elements: ElementStore, action: AppAction, writer: PermissionHolder): ElementId[] {
  // A changed comment need not name its thread.
  const ids = uniq(getWrittenTexts(action).map(({ id }) => id)).filter(isString);
  // What is sent again, or changes nothing, has not shown any right.
  const mayKnow = (id: ElementId) => canRead(resolvePermission(elements.get, id, writer));
  return ids.filter((id) => isBuried(elements, id, writer) && mayKnow(id));
}
