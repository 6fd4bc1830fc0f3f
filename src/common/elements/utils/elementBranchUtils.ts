import { cloneDeep } from 'es-toolkit';
import { prop } from '../../utils/immutableHelper.ts';
import type {
  ElementId,
  ElementLike,
  ElementLocation,
  ImQVElement,
  ImQVElementMap,
  MaybeElement,
} from '../elementModel.ts';
import { getBoardIdFromTrashId, isElementInTrashSection, isRootBoardElement } from './elementLocationUtils.ts';
import { getElementId, getElementIds, getParentId } from './elementPropertyUtils.ts';
import { isBoard } from './elementTypeUtils.ts';

/** The store's map, or plain records by id. */
type Elements = ImQVElementMap | Readonly<Record<ElementId, ElementLike | undefined>>;
type MaybeId = ElementId | null | undefined;
type Fields = Record<string, unknown>;

/** The element and then its ancestors, as far as they are loaded. A trash ends the branch. */
export function getBranchElements(elements: ImQVElementMap, id: MaybeId): ImQVElement[];
export function getBranchElements(elements: Elements, id: MaybeId): ElementLike[];
export function getBranchElements(elements: Elements, id: MaybeId): ElementLike[] {
  const find = (key: MaybeId) => (key ? prop<ElementLike>(key, elements) : undefined);
  const branch: ElementLike[] = [];
  for (let element = find(id); element; element = find(getParentId(element))) {
    if (branch.includes(element)) {
      console.warn(`Infinite loop in forEachBranchElement for: ${id}`);
      break;
    }
    branch.push(element);
  }
  return branch;
}

type Visit<Result> = (element: ImQVElement, elements: ImQVElementMap) => Result;

export const mapOverBranchElements = <Result>(visit: Visit<Result>, elements: ImQVElementMap, id: MaybeId) =>
  getBranchElements(elements, id).map((element) => visit(element, elements));

export function forEachBranchElement(visit: Visit<void>, elements: ImQVElementMap, id: MaybeId) {
  for (const element of getBranchElements(elements, id)) visit(element, elements);
}

/** The walk starts from a copy of the initial value, which the reducer may therefore change. */
export const reduceBranch = <Result>(
  reducer: (result: Result, element: ImQVElement) => Result,
  initial: Result,
  elements: ImQVElementMap,
  id: MaybeId,
) => getBranchElements(elements, id).reduce(reducer, cloneDeep(initial));

/** Gathers a record along the branch. The merger decides whether the nearer or the farther value wins. */
export const collapseBranchFieldProperties = (
  getFields: (element: ImQVElement, collapsed: Fields, elements: ImQVElementMap) => Fields | null | undefined,
  merge: (collapsed: Fields, element: ImQVElement, value: unknown, key: string) => Fields,
  elements: ImQVElementMap,
  id: MaybeId,
) =>
  reduceBranch<Fields>(
    (collapsed, element) =>
      Object.entries(getFields(element, collapsed, elements) ?? {}).reduce(
        (merged, [key, value]) => merge(merged, element, value, key),
        collapsed,
      ),
    {},
    elements,
    id,
  );

export const getElementPathIds = (elements: Elements, id: MaybeId) => getElementIds(getBranchElements(elements, id));

/** The board that the element lies on, or the element itself if it is one. */
export const getNearestBoardId = (elements: Elements, id: MaybeId) =>
  getElementId(getBranchElements(elements, id).find(isBoard));

/** The board of a place that is in a list. The canvas of a board is always there. */
export function getBoardIdOfList(elements: Elements, { parentId }: ElementLocation) {
  const boardId = getNearestBoardId(elements, parentId);
  return boardId === parentId ? undefined : boardId;
}

/** Whether the element or anything that it lies in was trashed. */
export const isElementInTrash = (elements: Elements, id: MaybeId) =>
  getBranchElements(elements, id).some(isElementInTrashSection);

export const isTopLevelElement = (element: MaybeElement) => isRootBoardElement(element) || !getParentId(element);

/** Whether no root board can be reached from the element. A trash belongs to its board here. */
export function isElementOrphaned(elements: Elements, id: MaybeId): boolean {
  const visited = new Set<ElementId>();
  let nextId = id;
  while (nextId && !visited.has(nextId)) {
    visited.add(nextId);
    const element = prop<ElementLike>(nextId, elements);
    if (isRootBoardElement(element)) return false;
    nextId = getBoardIdFromTrashId(getParentId(element) ?? '');
  }
  return true;
}

/** Those of the ids whose elements lie in none of the others. */
export const getOutermostIds = (elements: Elements, ids: ReadonlySet<string>) =>
  [...ids].filter((id) => !getElementPathIds(elements, id).some((each) => each !== id && ids.has(each)));
