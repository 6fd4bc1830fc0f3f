import type { ElementId, QVElement } from '../elements/elementModel.ts';
import type { ElementType } from '../elements/elementTypes.ts';

export const ELEMENT_SEARCH_ROUTE = 'elements/search';
export const BOARD_SEARCH_ROUTE = 'elements/boards/search';

/** A board that the user holds only by a link, and which the window may therefore not know. */
export type LinkedBoard = { permissionId?: string; boardTitle?: string };
export type ElementSearchHit = LinkedBoard & { id: ElementId; boardId: ElementId; score: number };
export type ElementSearchResponse = { results: ElementSearchHit[]; total: number };

export type BoardSearchSort = 'viewed' | 'modified';

/** `content` holds excerpts, in which each match stands between "[hit]" and "[/hit]". */
export type BoardSearchInnerHit = { _id: ElementId; elementType: ElementType; content: string[] };

export type BoardSearchResult = {
  _id: ElementId;
  board: Partial<QVElement>;
  innerHits: BoardSearchInnerHit[];
  elementCounts: Partial<Record<ElementType, number>>;
  /** The boards above, the nearest first. */
  ancestors: { _id: ElementId; title: string }[];
  /** When the user last viewed the board; 0 for never. */
  viewedTime: number;
  modifiedTime: number;
  score: number;
  /** The link, for a board that the user holds in no other way. */
  permissionId?: string;
  ownerId?: string;
  userIds: string[];
};

export type BoardSearchResponse = {
  results: BoardSearchResult[];
  offset: number;
  size: number;
  total: number;
  sort: BoardSearchSort;
  timestamp: number;
};
