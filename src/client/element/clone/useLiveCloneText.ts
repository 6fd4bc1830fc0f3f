import { useContext, useMemo, useSyncExternalStore } from 'react';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getActiveTiptapEditor } from '../../components/documentEditor/store/activeTiptapEditor.ts';
import { TiptapEditorStoreContext } from '../../components/documentEditor/store/TiptapEditorStoreProvider.tsx';
import { useAppStore } from '../../store/storeHooks.ts';
import { getCurrentlyEditingElement } from '../editing/currentlyEditingSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { hasOtherInstances } from './cloneSelector.ts';

const subscribeToNothing = () => () => {};

/** The text that is being typed into another instance of this element, saved or not. Other elements watch nothing. */
export function useLiveCloneText({ element, isEditing }: ElementContainerProps): JsonContent | undefined {
  const { getState } = useAppStore();
  const editorStore = useContext(TiptapEditorStoreContext);
  const watchedStore = hasOtherInstances(element) && !isEditing ? editorStore : undefined;

  const doc = useSyncExternalStore(watchedStore?.subscribe ?? subscribeToNothing, () => {
    const editor = watchedStore && getActiveTiptapEditor(watchedStore.getState())?.instance;
    if (!editor?.isEditable) return undefined;
    const isSameText = getLinkedElementId(getCurrentlyEditingElement(getState())) === getLinkedElementId(element);
    return isSameText ? editor.state.doc : undefined;
  });

  return useMemo(() => doc?.toJSON(), [doc]);
}
