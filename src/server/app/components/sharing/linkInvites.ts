import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getGoverningBoards } from '#common/permissions/permissionResolver.ts';
import { canEditPermissions, canSave } from '#common/permissions/permissionUtil.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { forbidden } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import type { StoredPermission } from '../permissions/permissionStore.ts';
import { getPermission } from '../permissions/rights.ts';

/**
 * The links that open the board, nearest first. A link's id is its key: who can change only this board must not get the
 * one that opens the board around it.
 */
export const getShownLinks = ({ elements, permissions, holder }: UserCall, boardId: string) =>
  getGoverningBoards(elements.get, boardId)
    .flatMap((board) => permissions.getActiveOnBoard(getElementId(board) ?? '') ?? [])
    .filter((link) => canEditPermissions(getPermission(elements, holder, link.boardId)));

/**
 * What somebody can pass on who has no say in who may come in: the link by which they edit, and what its password has
 * opened for them.
 */
export async function getLinkToPassOn(call: UserCall, boardId: string) {
  const { holder, permissionTokens } = call;
  const isOpen = ({ aclId }: StoredPermission) =>
    holder.links?.some((held) => held.aclId === aclId && !held.isLocked) ?? false;

  const links = getShownLinks(call, boardId);
  const link = links.find((each) => isOpen(each) && canSave(each.value)) ?? links[0];
  if (!link) throw forbidden('Only the owner and people added as editors can invite others.');

  const path = getBoardUrl({ boardId, permissionId: link.id });
  const isUnlocked = link.passwordHash !== null && isOpen(link);
  const token = isUnlocked && (await permissionTokens.issue(link, link.passwordVersion));
  return { value: link.value, path: token ? `${path}&tokens=${encodeURIComponent(token)}` : path };
}
