import { pickBy } from 'es-toolkit';
import type { AdminElements } from '#common/api/adminApi.ts';
import { isElementInTrash, isElementOrphaned } from '#common/elements/utils/elementBranchUtils.ts';
import { isRootBoardElement } from '#common/elements/utils/elementLocationUtils.ts';
import { resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';

export type StatusMark = 'Deleted' | 'Orphaned' | 'Root board' | 'Trashed' | 'Edit access' | 'Access denied';

/** What stands between the user and an element. `elements` holds its ancestors, deleted ones too. */
export function getStatusMarks(elements: AdminElements, id: string, userId: string): StatusMark[] {
  const remaining = pickBy(elements, (element) => element?.location?.section !== 'DELETED');
  if (!remaining[id]) return ['Deleted'];
  if (isElementOrphaned(remaining, id)) return ['Orphaned'];

  const isTrashed = isElementInTrash(remaining, id);
  const isEditable = canWrite(resolvePermission((each) => remaining[each], id, { userId }));
  const marks: [StatusMark, boolean][] = [
    ['Root board', isRootBoardElement(remaining[id])],
    ['Trashed', isTrashed],
    ['Edit access', isEditable],
    ['Access denied', !isTrashed && !isEditable],
  ];
  return marks.filter(([, applies]) => applies).map(([mark]) => mark);
}
