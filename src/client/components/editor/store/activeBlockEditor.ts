import { useSyncExternalStore } from 'react';
import type { RawContent } from '#common/documentEditor/rawContent.ts';

/** What code that is loaded without the editor may ask of it. */
export type ActiveBlockEditor = {
  save: () => void;
  submit: () => void;
  focus: () => void;
  /** Until the function that it answers is called, `focus` does nothing. That one brings the caret back. */
  pauseFocus: () => () => void;
  toggleStyle: (styleCommand: string) => void;
  /** A caret in a link or a mention counts as a range. */
  hasRange: () => boolean;
  /** Leaves a caret where the range began. Answers whether there was one. */
  collapseRange: () => boolean;
  /** The text as it would be saved. The same one until it changes. */
  getContent: () => RawContent;
};

let active: ActiveBlockEditor | undefined;
const listeners = new Set<() => void>();

export function subscribeToBlockEditor(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const getActiveBlockEditor = () => active;

/** The editor that is being edited reports itself again with every change. */
export function setActiveBlockEditor(editor: ActiveBlockEditor | undefined) {
  active = editor;
  for (const listener of listeners) listener();
}

export const useIsBlockEditorActive = () => useSyncExternalStore(subscribeToBlockEditor, () => !!active);

export const useHasBlockEditorRange = () => useSyncExternalStore(subscribeToBlockEditor, () => !!active?.hasRange());
