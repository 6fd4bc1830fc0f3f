import { useEffect } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { isDraggingSelector } from '../draggingSelector.ts';
import { setDragModifierKeys } from './modifierKeyActions.ts';
import { MODIFIER_KEYS_NAMES, type ModifierKeys } from './modifierKeyConstants.ts';
import { getDragModifierKeys } from './modifierKeySelector.ts';

/** A page gets no key events during a drag, so the keys are read from these. */
const DRAG_EVENTS = ['dragenter', 'dragover', 'drop'] as const;

/** Keeps the held modifier keys in the store while a drag runs. Only a change is dispatched. */
export function useDragModifierKeyTracking() {
  const store = useAppStore();

  useEffect(() => {
    const track = ({ ctrlKey, shiftKey, altKey, metaKey }: ModifierKeys) => {
      if (!isDraggingSelector(store.getState())) return;
      const keys = { ctrlKey, shiftKey, altKey, metaKey };
      const held = getDragModifierKeys(store.getState());
      if (MODIFIER_KEYS_NAMES.some((name) => held.get(name) !== keys[name])) store.dispatch(setDragModifierKeys(keys));
    };

    const listening = new AbortController();
    for (const type of DRAG_EVENTS) window.addEventListener(type, track, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [store]);
}
