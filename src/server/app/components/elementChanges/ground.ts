import type { Ground } from '#common/elements/utils/undoRules.ts';
import { getPath, isRemoved } from '../elementStore/elementPath.ts';
import { isDeleted } from '../elementStore/elementRows.ts';
import type { ChangeContext } from './elementChecks.ts';

/** What is stored, as the rules for an undo ask for it. */
export const createGround = ({ elements, comments }: Pick<ChangeContext, 'elements' | 'comments'>): Ground => ({
  get(id) {
    const element = elements.get(id);
    return element && !isDeleted(element) ? element : undefined;
  },
  getChildren: (id) => elements.getChildren(id).filter((child) => !isDeleted(child)),
  getComments: (threadId) =>
    comments.getOfThread(threadId).flatMap(({ comment, isDeleted: isGone }) => (isGone ? [] : comment)),
  getPath: (id) => getPath(elements, id),
  isRemoved: (id) => isRemoved(elements, id),
});
