import type { ElementId } from '#common/elements/elementModel.ts';
import { isAlias, isBoard, isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { resolvePermission } from '#common/permissions/permissionResolver.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import type { ElementRow } from '../elementStore/elementRows.ts';
import { getReadableAncestors } from './ancestors.ts';
import type { ElementAnswer } from './elementAnswer.ts';

type BoardLoadOptions = {
  loadNextBoards: boolean;
  loadAncestors: boolean;
  /** Makes the load a refresh: only what changed since. */
  afterTimestamp?: number;
};

const isNews = (row: ElementRow, since: number | undefined) => since === undefined || row.changedAt >= since;

/** Fills an answer with readable boards. `removedIds` gathers what a refreshing client must forget. */
export function createBoardLoader(
  answer: ElementAnswer,
  { loadNextBoards, loadAncestors, afterTimestamp }: BoardLoadOptions,
) {
  const { elements } = answer;
  const removedIds = new Set<ElementId>();
  const deletedTargetIds = new Set<ElementId>();

  function addOrRemove(row: ElementRow) {
    if (answer.isAvailable(row)) answer.add(row);
    else if (afterTimestamp !== undefined) removedIds.add(row.id);
  }

  /** The client fetches a board behind a link by itself, once it has a token for the link that the alias carries. */
  function isReachedByLink(link: ElementRow, target: ElementRow) {
    if (!isAlias(link.elementType) || target.state === 'DELETED') return false;
    const { lookup, holder } = answer.reader;
    const hasLink = Boolean(lookup(link.id)?.content?.permissionId);
    return hasLink && !canRead(resolvePermission(lookup, target.id, { userId: holder.userId }));
  }

  function addTarget(link: ElementRow, target: ElementRow) {
    if (isAlias(link.elementType) || target.state === 'DELETED') addOrRemove(target);
    else if (isClone(link.elementType)) answer.addOriginal(target);
    if (isAlias(link.elementType) && target.state === 'DELETED') deletedTargetIds.add(target.id);
  }

  /**
   * A board whose ancestors the client lacks counts as closed there. Once it has started, it knows all boards of its user
   * but those in the trash, and what lies on them.
   */
  function addTargetAncestors(target: ElementRow, since: number | undefined) {
    const ancestors = getReadableAncestors(answer, target.id);
    const isUnknown = loadAncestors || [target, ...ancestors].some(({ state }) => state === 'TRASHED');
    if (isUnknown && [target, ...ancestors].some((row) => isNews(row, since))) ancestors.forEach(answer.add);
  }

  function addContents(boardId: ElementId, since: number | undefined, withNextBoards: boolean) {
    const rows = since === undefined ? elements.getRowsOnBoard(boardId) : elements.getRowsChangedSince(boardId, since);
    rows.forEach(addOrRemove);

    for (const row of elements.getLeadingRowsOnBoard(boardId)) {
      // The client knows nothing of what lies behind an element that may have just arrived.
      const sinceBehind = isNews(row, since) ? undefined : since;
      const target = isBoard(row.elementType) || !row.linkTo ? row : elements.getRow(row.linkTo);
      if (!target || isReachedByLink(row, target)) continue;

      if (target !== row && isNews(target, sinceBehind)) addTarget(row, target);
      if (isAlias(row.elementType) && answer.isAvailable(target)) addTargetAncestors(target, sinceBehind);
      if (withNextBoards && isBoard(target.elementType) && answer.isAvailable(target)) {
        addContents(target.id, sinceBehind, false);
      }
    }
  }

  return {
    load(board: ElementRow) {
      const ancestors = loadAncestors ? getReadableAncestors(answer, board.id) : [];
      const branch = [board, ...ancestors];
      // A move anywhere on the branch can bring ancestors that the client has never seen.
      if (branch.some((row) => isNews(row, afterTimestamp))) branch.forEach(answer.add);
      addContents(board.id, afterTimestamp, loadNextBoards);
    },

    /** The boards that are gone although a shortcut still leads to them. */
    getDeletedTargetIds: () => [...deletedTargetIds],
    getRemovedIds: () => [...removedIds].filter((id) => !answer.has(id)),
  };
}
