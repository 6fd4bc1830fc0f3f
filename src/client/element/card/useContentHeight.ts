import { useEffect, useState } from 'react';

/** The height inside a node's padding, in pixels at zoom 1; 0 until it is known. Without a node nothing is observed. */
export function useContentHeight(node: Element | null) {
  const [height, setHeight] = useState(0);

  useEffect(() => {
    if (!node) return undefined;
    const observer = new ResizeObserver((entries) => {
      // A node that is not laid out reports 0, which says nothing about its text.
      const reported = entries.at(-1)?.contentRect.height;
      if (reported) setHeight(reported);
    });
    observer.observe(node);
    return () => observer.disconnect();
  }, [node]);

  return height;
}
