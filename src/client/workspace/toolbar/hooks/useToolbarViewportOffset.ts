import { useEffect, useState } from 'react';

/** How far the visible part of the window starts below the header, as it does when an on-screen keyboard pushes it. */
export function useToolbarViewportOffset() {
  const [offset, setOffset] = useState(0);

  useEffect(() => {
    const viewport = window.visualViewport;
    if (!viewport) return;

    const handleScroll = () => {
      const headerHeight = document.querySelector('.AppHeader')?.clientHeight ?? 0;
      setOffset(Math.max(viewport.offsetTop - headerHeight, 0));
    };
    viewport.addEventListener('scroll', handleScroll);
    return () => viewport.removeEventListener('scroll', handleScroll);
  }, []);

  return offset;
}
