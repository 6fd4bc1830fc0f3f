import { createContext, type ReactNode } from 'react';
import type { TiptapEditorStore } from './configureTiptapEditorStore.ts';

export const TiptapEditorStoreContext = createContext<TiptapEditorStore | null>(null);

export const TiptapEditorStoreProvider = ({ store, children }: { store: TiptapEditorStore; children: ReactNode }) => (
  <TiptapEditorStoreContext value={store}>{children}</TiptapEditorStoreContext>
);
