import { BoardSection } from '../../boards/boardConstants.ts';
import { ElementType } from '../elementTypes.ts';
import type { QVElementSummary } from './elementSummaryUtils.ts';

type ElementSummaries = ReadonlyMap<string, QVElementSummary>;

/** How the elements contain each other. Elements whose own section is the trash are in none of the maps. */
type ElementGraphData = {
  /** Parent id to child ids. Elements without a parent are listed under "". */
  elementGraph: Record<string, string[]>;
  /** Board id to all that the board shows, the contents of its columns and lists included. */
  boardVisibleElementGraph: Record<string, string[]>;
  parentIdMap: Record<string, string | null>;
  elementIdToAncestorBoardIdMap: Record<string, string | null>;
  aliasIdToPhysicalIdMap: Record<string, string>;
  boardIdToAliasIdsMap: Record<string, string[]>;
  columnIdToParentBoardIdMap: Record<string, string | null>;
  /** The parents of a board's aliases, then its own parent if that is a board. Boards without an alias are left out. */
  elementIdToVirtualParentIdsMap: Record<string, string[]>;
};

function append(lists: Record<string, string[]>, key: string, id: string) {
  const list = lists[key];
  if (list) list.push(id);
  else lists[key] = [id];
}

/**
 * The id of the nearest board above an element, or of the first ancestor that is not loaded.
 * Null when the element's own parent is not loaded, "" when its ancestors end without a board.
 */
function getParentBoardAndLocationDetailsForDeepChild(summaries: ElementSummaries, summary: QVElementSummary) {
  let ancestorId = summary.location.parentId ?? '';
  let ancestor = summaries.get(ancestorId);
  if (!ancestor) return null;

  const visited: string[] = [];
  while (ancestor && ancestor.elementType !== ElementType.BOARD_TYPE) {
    ancestorId = ancestor.location.parentId ?? '';
    if (visited.includes(ancestorId)) {
      console.warn(`Infinite loop in getParentBoardAndLocationDetailsForDeepChild for: ${ancestor._id}`, ancestor);
      break;
    }
    visited.push(ancestorId);
    ancestor = summaries.get(ancestorId);
  }
  return ancestorId;
}

const isOutsideTrash = (summary: QVElementSummary) => summary.location.section !== BoardSection.TRASH;

function indexPlace(data: ElementGraphData, summary: QVElementSummary, boardId: string | null) {
  const { _id: id, elementType, location } = summary;
  data.parentIdMap[id] = location.parentId;
  data.elementIdToAncestorBoardIdMap[id] = boardId;
  append(data.elementGraph, location.parentId ?? '', id);
  if (boardId) append(data.boardVisibleElementGraph, boardId, id);
  if (elementType === ElementType.COLUMN_TYPE) data.columnIdToParentBoardIdMap[id] = location.parentId;
}

function indexAlias(data: ElementGraphData, { _id: id, location, content }: QVElementSummary) {
  if (!content?.linkTo) return;

  data.aliasIdToPhysicalIdMap[id] = content.linkTo;
  append(data.boardIdToAliasIdsMap, content.linkTo, id);
  if (location.parentId) append(data.elementIdToVirtualParentIdsMap, content.linkTo, location.parentId);
}

/** Keeps the aliases' parents only for targets that are present, and adds each target's own board to them. */
function completeVirtualParents(summaries: ElementSummaries, aliasParentIds: Record<string, string[]>) {
  const virtualParentIds: Record<string, string[]> = {};

  for (const [id, parentIds] of Object.entries(aliasParentIds)) {
    const target = summaries.get(id);
    if (!target || !isOutsideTrash(target)) continue;

    const parent = summaries.get(target.location.parentId ?? '');
    const liesOnBoard = parent?.elementType === ElementType.BOARD_TYPE && isOutsideTrash(parent);
    virtualParentIds[id] = liesOnBoard ? [...parentIds, parent._id] : parentIds;
  }
  return virtualParentIds;
}

export function calculateElementGraphSelectorData(summaries: ElementSummaries): ElementGraphData {
  const data: ElementGraphData = {
    elementGraph: {},
    boardVisibleElementGraph: {},
    parentIdMap: {},
    elementIdToAncestorBoardIdMap: {},
    aliasIdToPhysicalIdMap: {},
    boardIdToAliasIdsMap: {},
    columnIdToParentBoardIdMap: {},
    elementIdToVirtualParentIdsMap: {},
  };

  for (const summary of summaries.values()) {
    if (!isOutsideTrash(summary)) continue;

    indexPlace(data, summary, getParentBoardAndLocationDetailsForDeepChild(summaries, summary));
    if (summary.elementType === ElementType.ALIAS_TYPE) indexAlias(data, summary);
  }

  return {
    ...data,
    elementIdToVirtualParentIdsMap: completeVirtualParents(summaries, data.elementIdToVirtualParentIdsMap),
  };
}
