import { type RefObject, useEffect } from 'react';

/** Shows the first hit of a search in a text that scrolls by itself. The hits are marked as soon as the text is drawn. */
export function useScrollToMatch(scrollerRef: RefObject<HTMLElement | null>, query: string | undefined) {
  useEffect(() => {
    const scroller = scrollerRef.current;
    const hit = scroller?.querySelector('.SearchHighlightSpan');
    if (!query || !scroller || !hit) return;
    const [view, { top, bottom }] = [scroller.getBoundingClientRect(), hit.getBoundingClientRect()];
    if (top < view.top || bottom > view.bottom) scroller.scrollTop += top - view.top - view.height / 3;
  }, [scrollerRef, query]);
}
