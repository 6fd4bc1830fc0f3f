import { useEffect } from 'react';

/** Players stay in the page when they are scrolled out of view: taking one out would silence it. */
export const playingElementIds = new Set<string>();

export function useKeepWhilePlaying(elementId: string, isPlaying: boolean) {
  useEffect(() => {
    if (!isPlaying) return;
    playingElementIds.add(elementId);
    return () => void playingElementIds.delete(elementId);
  }, [elementId, isPlaying]);
}
