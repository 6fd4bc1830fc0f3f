import type { ElementId } from '#common/elements/elementModel.ts';
import { getBoardIdFromTrashId } from '#common/elements/utils/elementLocationUtils.ts';
import type { ElementStore } from './elementStore.ts';

/** How many elements may lie one inside the other. */
export const MAX_DEPTH = 100;

/** The element, and what it lies in, nearest first. */
export function getPath({ get }: Pick<ElementStore, 'get'>, id: ElementId) {
  const path: ElementId[] = [];
  for (let element = get(id); element && path.length <= MAX_DEPTH; ) {
    path.push(element._id);
    element = element.location && get(getBoardIdFromTrashId(element.location.parentId));
  }
  return path;
}

/** Whether the element, or anything that it lies in, has been deleted or put into the trash. */
export function isRemoved({ getRow }: Pick<ElementStore, 'getRow'>, id: ElementId) {
  for (let row = getRow(id); row; row = row.boardId ? getRow(row.boardId) : undefined)
    if (row.state !== 'PRESENT') return true;
  return false;
}
