// Elements may lie on each other because a hand has put them there. They are a pile, and stay as they are. Where nobody
// has, it is an accident, and they are moved apart. Here stands what tells the one from the other.
import type { PlaneArea } from '../../canvas/layout/elementBoxes.ts';

/** What is known of the board in view. Whatever ends earlier than that says so. */
const createKnowledge = () => ({
  /** A pair ends when its elements lie apart, or when a hand has moved one of them. */
  accidents: [] as (readonly [string, string])[],
  /** What this user has changed, and what was shifted for it. It ends once the service has had all of it for a while. */
  ownIds: new Set<string>(),
  /** When that is. */
  dutyEnd: 0,
  /** What others have changed, each with a former box: what lay on that may do so again. */
  othersBoxes: new Map<string, PlaneArea | undefined>(),
  /** Where what has left the canvas stood: an undo brings it back there, whatever has grown over that place. */
  goneBoxes: new Map<string, PlaneArea & { id: string }>(),
  /** The same for what is back, until it is measured: somebody may have written in it in the meantime. */
  returnedBoxes: new Map<string, PlaneArea>(),
  /**
   * By element, what lay on it before it was folded or became a board, and so got smaller. When that is undone, it grows
   * back under the same elements, which is no accident.
   */
  pilesOnFolded: new Map<string, string[]>(),
});

export let known = createKnowledge();

export function forgetBoard() {
  known = createKnowledge();
}

export const isAccident = (id: string, otherId: string) =>
  known.accidents.some((pair) => pair.includes(id) && pair.includes(otherId));
