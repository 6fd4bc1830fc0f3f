/*
 * Finds the content of a user that has lost its parent, grouped by that parent, and lets staff
 * recover or erase one group at a time. Listing, recovering and erasing share the same search and
 * the same group id. Erasing first deletes an orphan as an ordinary deletion, which open windows
 * hear of, and then takes away its content and files.
 */
import { groupBy } from 'es-toolkit';
import type { OrphanedContentResult } from '#common/api/adminApi.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import { notFound } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { getDescendants } from '../elementChanges/elementWrites.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { logAccess } from './accessLog.ts';
import { findOwnerId, toAdminElements } from './elementInspection.ts';
import { deleteElement, restoreToRootBoard } from './elementRepairs.ts';
import { eraseDeleted } from './erasure.ts';
import { requireNamedUser } from './staffRoute.ts';

const getGroupId = ({ location }: StoredElement) => getBoardIdFromTrashId(location?.parentId ?? '');

/**
 * Elements without a time count as 0, so a group in which no time is known gets 0.
 */
const getLastChange = (members: StoredElement[]) =>
  members.reduce((last, { meta }) => Math.max(last, meta?.modifiedTime ?? meta?.createdTime ?? 0), 0);

const findOrphans = ({ elements }: UserCall, userId: string) =>
  elements.getOrphans().filter((element) => findOwnerId(elements, element) === userId);

export function getOrphanedContent(call: UserCall): OrphanedContentResult {
  const userId = requireNamedUser(call)._id;
  logAccess(call, userId);

  // Only the topmost lost elements are grouped. What lies in them is listed right after them in
  // the same group.
  const groups = Object.entries(groupBy(findOrphans(call, userId), getGroupId)).map(([id, orphans]) => ({
    id,
    members: orphans.flatMap((orphan) => [orphan, ...getDescendants(call.elements, orphan._id)]),
  }));
  return {
    groups: groups.map(({ id, members }) => ({
      id,
      lastUpdateTimestamp: getLastChange(members),
      childrenIds: members.map(({ _id }) => _id),
    })),
    elements: toAdminElements(
      call,
      groups.flatMap(({ members }) => members),
    ),
  };
}

/** The group is looked up anew: the list that staff see may be old. */
function requireGroup(call: UserCall) {
  const userId = requireNamedUser(call)._id;
  const orphans = findOrphans(call, userId).filter((orphan) => getGroupId(orphan) === call.params.groupId);
  if (orphans.length === 0) throw notFound('This user has no such orphaned content.');
  return { userId, orphans };
}

export function recoverOrphans(call: UserCall) {
  // Each orphan is restored on its own, so if one fails, those before it stay recovered and the
  // rest can be tried again.
  for (const { _id } of requireGroup(call).orphans) restoreToRootBoard(call, _id);
  return {};
}

export async function eraseOrphans(call: UserCall) {
  const { userId, orphans } = requireGroup(call);
  // The orphans are handled one after another, and the files of one are dealt with before the next
  // is deleted.
  for (const orphan of orphans) {
    deleteElement(call, orphan, userId);
    await eraseDeleted(call, orphan._id);
  }
  return {};
}
