import { isCommentThread } from '#common/elements/utils/elementTypeUtils.ts';
import { canSave } from '#common/permissions/permissionUtil.ts';
import { getContentKind } from '../elementStore/boardRoom.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import { getPermission } from '../permissions/rights.ts';
import type { ChangeContext } from './elementChecks.ts';

/** Refuses what somebody who can only comment has just added, if the others would lack the room for it. */
export function requireShare(context: ChangeContext, kind: 'feedback' | 'comments', id: string, isMore = () => true) {
  const { boardRoom, elements, holder, session } = context;
  const row = elements.getRow(id);
  if (row?.state !== 'PRESENT' || !row.boardId || canSave(getPermission(elements, holder, id))) return;
  boardRoom.requireShare(row.boardId, kind, session.userId, id, isMore);
}

const getContentLength = ({ content }: StoredElement) => JSON.stringify(content ?? {}).length;

export function requireShareForElement(context: ChangeContext, element: StoredElement, before?: StoredElement) {
  if (getContentKind(element.elementType) !== 'feedback') return;
  const hasCome = before?.location?.parentId !== element.location?.parentId;
  const isMore = () => hasCome || !before || getContentLength(element) > getContentLength(before);
  requireShare(context, 'feedback', element._id, isMore);
  // A thread brings its comments along.
  if (hasCome && isCommentThread(element)) requireShare(context, 'comments', element._id);
}
