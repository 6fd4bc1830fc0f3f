import { type RefObject, useEffect } from 'react';
import { RESTING_ATTRIBUTE } from '#client/components/tooltips/tooltipConstants.ts';

/**
 * After a drop, browsers take the pointer to be where the drag has begun, until it moves. The tool that is there by now
 * would look pointed at and show its tip, so the toolbar marks that time. It takes a press all the same.
 */
export function useRestAfterDrop(toolbarRef: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const listeners = new AbortController();
    const options = { capture: true, signal: listeners.signal };
    const setResting = (isResting: boolean) => () => toolbarRef.current?.toggleAttribute(RESTING_ATTRIBUTE, isResting);
    for (const type of ['drop', 'dragend']) window.addEventListener(type, setResting(true), options);
    for (const type of ['pointermove', 'pointerdown']) window.addEventListener(type, setResting(false), options);
    return () => listeners.abort();
  }, [toolbarRef]);
}
