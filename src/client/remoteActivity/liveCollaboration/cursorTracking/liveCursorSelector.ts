import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import type { LiveCollaborationState } from '../configureLiveCollaborationStore.ts';

export const getLiveCursorPositions = (state: LiveCollaborationState) => state.get('liveCursor');

/** The cursors that have a place to be drawn at. */
export const liveCursorSelector = createShallowSelector(getLiveCursorPositions, (cursors) =>
  [...cursors].flatMap(([userId, { x, y, ...cursor }]) => (x && y ? { ...cursor, x, y, userId } : [])),
);

export type PlacedCursor = ReturnType<typeof liveCursorSelector>[number];
