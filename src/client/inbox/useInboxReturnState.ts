import { type RefObject, useLayoutEffect } from 'react';
import { getParentScrollableSection } from '../utils/dom/scrollableParents.ts';
import { clearInboxReturnState, getInboxReturnState, saveInboxReturnState } from './inboxReturnStateService.ts';

/**
 * Shows the stretch of the list at which it was left, before the first paint. The list keeps its old height until the
 * function that this answers is called, which is due once all of it is drawn.
 */
export function useInboxReturnState(boardId: string, listRef: RefObject<HTMLElement | null>) {
  useLayoutEffect(() => {
    const list = listRef.current;
    const section = getParentScrollableSection(list);
    if (!list || !section) return undefined;

    const saved = getInboxReturnState(boardId);
    if (saved) {
      list.style.height = `${saved.height}px`;
      section.scrollTop = saved.scrollTop;
    }
    window.addEventListener('beforeunload', clearInboxReturnState);

    return () => {
      window.removeEventListener('beforeunload', clearInboxReturnState);
      saveInboxReturnState(boardId, { scrollTop: section.scrollTop, height: list.getBoundingClientRect().height });
    };
  }, [boardId, listRef]);

  return () => listRef.current?.style.removeProperty('height');
}
