import type { ElementLocation, QVElement } from '../elements/elementModel.ts';
import type { ElementType } from '../elements/elementTypes.ts';
import type { ThreadComments } from './commentsApi.ts';

export const ELEMENTS_ROUTE = 'elements';
export const BOARDS_ROUTE = 'elements/boards';
export const DUPLICATE_ELEMENTS_ROUTE = 'elements/duplicate';

export const MAX_IDS_PER_REQUEST = 200;
export const ELEMENTS_REQUEST_TIMEOUT = 30_000;

/** The query of GET `elements`. */
type ElementsQuery = {
  /** The ids, comma-joined, `MAX_IDS_PER_REQUEST` at most. */
  ids: string;
  /** The one permission token that opens these ids. */
  tokens?: string;
  /** Whether to answer also the boards above, up to the topmost readable one. */
  loadAncestors?: boolean;
};

export type ElementFetchError = {
  id: string;
  code: string;
  message: string;
  /** The link by which the asker has opened the board before. A new build, or another browser, no longer knows it. */
  permissionId?: string;
};

/** Stands for an element that exists but that the asker may not read. */
type SkeletonElement = { _id: string; elementType: typeof ElementType.SKELETON_ELEMENT_TYPE };

/** The original of a clone comes without `location` when its own board is unreadable. */
export type ServedElement = Omit<QVElement, 'id' | '_id' | 'location'> & { _id: string; location?: ElementLocation };

/** Unknown and deleted elements are left out altogether; an id in `errors` counts as failed. */
export type ElementsResponse = ThreadComments & {
  elements: Record<string, ServedElement | SkeletonElement>;
  errors: Record<string, ElementFetchError>;
  elementCount: number;
  ids: string[];
};

/** The query of GET `elements/boards`. An id that is no board stands for its nearest board. */
export type BoardsQuery = ElementsQuery & {
  /** Whether to answer also the contents of the boards that stand on the asked ones. */
  loadNextBoards?: boolean;
  /** Whether to leave out the asked boards' own records. */
  excludeSelf?: boolean;
  canvasOrder?: boolean;
  /** Asks only for what changed later, elements that were moved away included. */
  afterTimestamp?: number;
  /** The device of a guest, whose view of the board is counted. */
  deviceId?: string;
};

export type BoardsResponse = ElementsResponse & {
  canvasOrder: Record<string, string[]>;
  /** With `afterTimestamp`: the elements that have been deleted or are no longer readable. */
  removedIds: string[];
};

export type DescendantCopy = { originalElementId: string; newElementId: string };

export type ElementDuplication = {
  originalElementId: string;
  /** When this element exists already, the original's contents go into it. */
  newElementId: string;
  newElementLocation: ElementLocation;
  elementType: ElementType;
  /** The ids for copies of what lies inside, where the asker refers to them already. The service names the rest. */
  descendants?: DescendantCopy[];
};

/** The body of POST `elements/duplicate`. The copies arrive over the socket, not in the answer. */
export type DuplicateElementsRequest = { elements: ElementDuplication[]; tokens?: string[] };

export type DuplicateElementsResponse = Record<string, never>;

export const getClonesRoute = (elementId: string) => `elements/${elementId}/clones`;

/** The counts include the original. Valid: not in the trash. Reachable: valid, and readable for the asker. */
export type ClonesResponse = {
  originalElementId: string;
  instanceCount: number;
  validInstanceCount: number;
  reachableInstanceCount: number;
  reachableInstanceIds: string[];
  reachableInstanceBoardCount: number;
  reachableInstanceBoardIds: string[];
  /** The original and the boards of the reachable instances. */
  elements: Record<string, ServedElement>;
};
