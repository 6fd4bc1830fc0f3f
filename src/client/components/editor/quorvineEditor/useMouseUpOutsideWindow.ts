import { type RefObject, useEffect } from 'react';

/**
 * React reports no selection between a press and its release. It hears neither a release outside the window nor the end
 * of a drag whose source has left the page, as that of a new note does. The editor would go on with the selection that
 * it had before.
 */
export function useMouseUpOutsideWindow(editorRef: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const reportRelease = () => editorRef.current?.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }));
    function handleMouseupOutsideOfWindow({ target }: MouseEvent) {
      if (target === document.documentElement) reportRelease();
    }
    reportRelease();
    document.addEventListener('mouseup', handleMouseupOutsideOfWindow);
    return () => document.removeEventListener('mouseup', handleMouseupOutsideOfWindow);
  }, [editorRef]);
}
