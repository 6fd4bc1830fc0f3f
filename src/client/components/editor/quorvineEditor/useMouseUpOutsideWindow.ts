import { type RefObject, useEffect } from 'react';

/**
 * React reports no selection between a press and its release, and does not hear a release outside the window.
 * The editor would go on with the selection that it had before the drag.
 */
export function useMouseUpOutsideWindow(editorRef: RefObject<HTMLElement | null>) {
  useEffect(() => {
    function handleMouseupOutsideOfWindow({ target }: MouseEvent) {
      if (target !== document.documentElement) return;
      editorRef.current?.dispatchEvent(new MouseEvent('mouseup', { bubbles: true }));
    }
    document.addEventListener('mouseup', handleMouseupOutsideOfWindow);
    return () => document.removeEventListener('mouseup', handleMouseupOutsideOfWindow);
  }, [editorRef]);
}
