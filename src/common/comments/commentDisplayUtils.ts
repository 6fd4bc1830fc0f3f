import { BoardSection } from '../boards/boardConstants.ts';
import type { MaybeElement } from '../elements/elementModel.ts';
import { getCollapsed, getSection } from '../elements/utils/elementPropertyUtils.ts';
import { isCommentThread } from '../elements/utils/elementTypeUtils.ts';

/** Whether a thread is shown as a pin. */
export function displayCommentAsCollapsed(thread: MaybeElement): boolean {
  const section = getSection(thread);
  return section === BoardSection.ATTACHED || (!!getCollapsed(thread) && section !== BoardSection.INBOX);
}

export const isCommentPin = (element: MaybeElement) => isCommentThread(element) && displayCommentAsCollapsed(element);
