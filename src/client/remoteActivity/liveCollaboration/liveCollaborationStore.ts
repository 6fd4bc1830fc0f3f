import { useSyncExternalStore } from 'react';
import { configureLiveCollaborationStore, type LiveCollaborationState } from './configureLiveCollaborationStore.ts';

/** The window's one store for what others do right now. Import it only from views behind `whileOthersAreHere`. */
export const liveCollaborationStore = configureLiveCollaborationStore();

/** The selector must give the same object for the same state. */
export const useLiveCollaborationSelector = <Value>(select: (state: LiveCollaborationState) => Value) =>
  useSyncExternalStore(liveCollaborationStore.subscribe, () => select(liveCollaborationStore.getState()));
