import { useSyncExternalStore } from 'react';

/** What code that is loaded without the editor may ask of it. */
export type ActiveBlockEditor = {
  save: () => void;
  submit: () => void;
  focus: () => void;
  /** Until the function that it answers is called, `focus` does nothing. That one brings the caret back. */
  pauseFocus: () => () => void;
  toggleStyle: (styleCommand: string) => void;
  hasRange: () => boolean;
  /** Leaves a caret where the range began. Answers whether there was one. */
  collapseRange: () => boolean;
};

let active: ActiveBlockEditor | undefined;
const listeners = new Set<() => void>();

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const getActiveBlockEditor = () => active;

/** The editor that is being edited reports itself again with every change. */
export function setActiveBlockEditor(editor: ActiveBlockEditor | undefined) {
  active = editor;
  for (const listener of listeners) listener();
}

export const useIsBlockEditorActive = () => useSyncExternalStore(subscribe, () => !!active);

export const useHasBlockEditorRange = () => useSyncExternalStore(subscribe, () => !!active?.hasRange());
