import type { Editor } from '@tiptap/core';
import { useCallback, useContext, useMemo, useSyncExternalStore } from 'react';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import { memoizeResultShallow } from '#common/utils/memoize.ts';
import { getActiveTiptapEditor } from './activeTiptapEditor.ts';
import type { TiptapEditorStore } from './configureTiptapEditorStore.ts';
import { TiptapEditorStoreContext } from './TiptapEditorStoreProvider.tsx';

const getInstance = (store: TiptapEditorStore) => getActiveTiptapEditor(store.getState())?.instance;

export function useTiptapEditorStore(): TiptapEditorStore {
  const store = useContext(TiptapEditorStoreContext);
  if (!store) throw new Error('The active editor can only be reached inside a TiptapEditorStoreProvider');
  return store;
}

/** Reads the editor's state for a view. The selector runs again at most once a frame while the text is edited. */
export function useTiptapActiveEditorSelector<Value>(selector: (editor: Editor | undefined) => Value): Value {
  const store = useTiptapEditorStore();
  const select = useMemo(() => memoizeResultShallow(() => selector(getInstance(store))), [selector, store]);
  return useSyncExternalStore(store.subscribe, select);
}

/** Makes a command's callback, which keeps its identity and gets the editor that is active when it is called. */
export function useActiveTiptapEditorCallback<Args extends unknown[], Result>(
  run: (editor: Editor | undefined, ...args: Args) => Result,
) {
  const store = useTiptapEditorStore();
  const latestRun = useUpdatedRef(run);
  return useCallback((...args: Args) => latestRun.current(getInstance(store), ...args), [latestRun, store]);
}
