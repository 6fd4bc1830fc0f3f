import { type RefObject, useEffect } from 'react';
import { rafThrottle } from '../animationFrames.ts';
import { scrollToBottom } from './scroll.ts';

type ElementRef = RefObject<HTMLElement | null>;

function followBottom(scroller: HTMLElement, content: HTMLElement | null | undefined) {
  scrollToBottom(scroller);
  let bottomOffset = scroller.scrollTop;
  const rememberBottom = rafThrottle(() => {
    bottomOffset = scroller.scrollTop;
  });

  const observer = new ResizeObserver(() => {
    const { scrollTop, scrollHeight, clientHeight } = scroller;
    // Offsets are fractional on a zoomed page, the heights are not.
    const isAtEnd = scrollHeight - clientHeight - scrollTop < 1;
    if (scrollTop < bottomOffset && !isAtEnd) return;
    scrollToBottom(scroller);
    rememberBottom();
  });
  observer.observe(scroller);
  if (content) observer.observe(content);

  return () => {
    observer.disconnect();
    rememberBottom.cancel();
  };
}

/** Follows growing content unless the user has scrolled up. A new truthy trigger scrolls down in any case. */
export function useKeepScrolledToBottom(scrollRef: ElementRef, contentRef?: ElementRef | null, trigger?: unknown) {
  useEffect(() => {
    if (scrollRef.current) return followBottom(scrollRef.current, contentRef?.current);
  }, [scrollRef, contentRef]);

  useEffect(() => {
    if (trigger && scrollRef.current) scrollToBottom(scrollRef.current);
  }, [scrollRef, trigger]);
}
