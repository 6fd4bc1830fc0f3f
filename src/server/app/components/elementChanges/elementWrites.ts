import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementAcl, ElementId, ElementLocation, ElementMeta } from '#common/elements/elementModel.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import type { Edit } from '#common/elements/utils/describeEdits.ts';
import { getAcl } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getGoverningBoards, isEditorByName } from '#common/permissions/permissionResolver.ts';
import { isOwner } from '#common/permissions/permissionUtil.ts';
import { forbidden } from '../../http/refusals.ts';
import type { Replaced } from '../editLog/editLog.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';
import type { ChangeContext } from './elementChecks.ts';
import { requireShareForElement } from './feedbackShare.ts';

/** The board that an element stands on; a root board stands for itself. */
export const getContainingBoardId = (elements: ElementStore, id: ElementId) => elements.getRow(id)?.boardId ?? id;

/** The owner of the nearest board. Takes trash ids too. */
export const getOwnerId = (elements: ElementStore, id: ElementId) =>
  getGoverningBoards(elements.get, id)
    .flatMap((board) => Object.entries(getAcl(board) ?? {}))
    .find(([, value]) => isOwner(value))?.[0];

/** A new board belongs to the owner of the board around it, whoever makes it. */
export function createBoardAcl(elements: ElementStore, parentId: ElementId): ElementAcl {
  const ownerId = getOwnerId(elements, parentId);
  return ownerId ? { [ownerId]: PERMISSION_VALUES.OWNER } : {};
}

/** So many places after all that is in the list. */
export function getPlacesAtEnd(elements: ElementStore, parentId: ElementId, count: number): ElementLocation[] {
  const last = elements.getLastScore(parentId);
  const start = Number.isFinite(last) ? last + DEFAULT_INCREMENT : 0;
  return Array.from({ length: count }, (_, index) => ({
    parentId,
    section: BoardSection.INBOX,
    position: { score: start + index * DEFAULT_INCREMENT },
  }));
}

export const getEndOfList = (elements: ElementStore, parentId: ElementId) => getPlacesAtEnd(elements, parentId, 1)[0];

/** What lies in an element at any depth and is not deleted, parents first. `follow` can leave out whole branches. */
export function getDescendants(
  elements: ElementStore,
  id: ElementId,
  follow: (element: StoredElement) => boolean = () => true,
): StoredElement[] {
  const getFollowed = (parentId: ElementId) =>
    elements.getChildren(parentId).filter((child) => !isDeleted(child) && follow(child));

  const descendants = getFollowed(id);
  // The list grows while it is walked.
  for (const { _id } of descendants) for (const child of getFollowed(_id)) descendants.push(child);
  return descendants;
}

/** Whoever has the stored element at hand passes it as `before`: to read a large one takes long. */
export function saveEdited(context: ChangeContext, element: StoredElement, before = context.elements.get(element._id)) {
  const { elements, history, session, report } = context;
  const now = Date.now();
  const edited = { ...element, meta: { ...element.meta, modifiedBy: session.userId, modifiedTime: now } };
  report({ kind: 'EDIT', before, element: edited });
  elements.save(edited);
  requireShareForElement(context, edited, before);

  history.recordEdit(session.userId, getContainingBoardId(elements, element._id), now);
  return edited;
}

/** Notes what somebody has done by hand, for whoever may undo something later. */
export const noteEdit = (
  { editLog, maker, session }: ChangeContext,
  edit: Edit,
  replaced?: Replaced,
  reached?: readonly string[],
) => editLog.add(maker ?? { userId: session.userId }, edit, replaced, reached);

/** Whether it is up to others who may open the board, and they have let somebody in. */
export function isOthersShared({ elements, holder }: Pick<ChangeContext, 'elements' | 'holder'>, board: StoredElement) {
  const isShared = isBoard(board) && Object.values(board.acl ?? {}).some((value) => value > 0 && !isOwner(value));
  return isShared && !isEditorByName(elements.get, board._id, holder.userId);
}

/** The people and the link of a board end with it, which is for those to decide who can let them in. */
export function requireEndable(context: ChangeContext, element: StoredElement) {
  if (isOthersShared(context, element)) throw forbidden();
}

export function saveNew(context: ChangeContext, element: StoredElement, meta?: ElementMeta) {
  const { _id, elementType, location } = element;
  const former = context.elements.get(_id);
  // Under the id of a deleted board, its link would lead to somebody else's.
  if (former) requireEndable(context, former);
  const created = {
    ...element,
    meta: { ...meta, creator: context.session.userId, createdTime: Date.now() },
    acl: location && isBoard(elementType) ? createBoardAcl(context.elements, location.parentId) : undefined,
  };
  return saveEdited(context, created, former);
}
