import { useEffect } from 'react';

/** These stay in the page when they are scrolled out of view: taking a player out would silence it. */
export const playingElementIds = new Set<string>();

export function useKeepWhilePlaying(elementId: string, isPlaying: boolean) {
  useEffect(() => {
    if (!isPlaying) return;
    playingElementIds.add(elementId);
    return () => void playingElementIds.delete(elementId);
  }, [elementId, isPlaying]);
}
