import { type RefObject, useLayoutEffect, useRef } from 'react';
import { useUpdateEffect } from '#client/utils/react/useUpdateEffect.ts';

/** Opens the list where it was left. When `watched` changes it goes back to the top. */
export function useBoardSearchMaintainScrollPosition(watched: string, positionRef: RefObject<number>) {
  const listRef = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const list = listRef.current;
    if (!list) return undefined;
    list.scrollTop = positionRef.current;
    return () => {
      positionRef.current = list.scrollTop;
    };
  }, [positionRef]);

  useUpdateEffect(() => void listRef.current?.scrollTo(0, 0), [watched]);
  return listRef;
}
