import type { AppStore } from '../../store/createAppStore.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { isOnEmptyCanvas } from '../canvasNodes.ts';
import type { ElementBox } from '../layout/elementBoxes.ts';
import { zoomState } from '../zoom/zoomStateSingleton.ts';
import { findNoteAt } from './findNoteAt.ts';

/**
 * A sketch takes no click and no drag, so the note under the pointer has to be put in the page before either comes.
 * Answers the function that stops watching.
 */
export function watchPointedNote(
  store: AppStore,
  viewport: HTMLElement,
  getSketches: () => readonly ElementBox[],
  onPoint: (id: string | undefined) => void,
) {
  function handlePointer(event: PointerEvent) {
    const isBusy = zoomState.getIsZooming() || (event.type === 'pointermove' && event.buttons !== 0);
    if (isBusy || getSketches().length === 0 || !isOnEmptyCanvas(event)) return;

    onPoint(findNoteAt(store.getState(), viewport, getSketches(), getClientPoint(event)));
  }

  const listeners = new AbortController();
  // Presses count too, because a finger arrives without having moved.
  for (const type of ['pointermove', 'pointerdown'] as const) {
    viewport.addEventListener(type, handlePointer, { passive: true, signal: listeners.signal });
  }
  return () => listeners.abort();
}
