import { useContext, useMemo, useSyncExternalStore } from 'react';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getActiveTiptapEditor } from '../../components/documentEditor/store/activeTiptapEditor.ts';
import { TiptapEditorStoreContext } from '../../components/documentEditor/store/TiptapEditorStoreProvider.tsx';
import { getActiveBlockEditor, subscribeToBlockEditor } from '../../components/editor/store/activeBlockEditor.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { getCurrentlyEditingElement } from '../editing/currentlyEditingSelector.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { hasOtherInstances } from './cloneSelector.ts';

const subscribeToNothing = () => () => {};

/** The text that is being typed into another instance of this element, saved or not. Other elements watch nothing. */
export function useLiveCloneText({ element, isEditing }: ElementContainerProps): RichText | undefined {
  const { getState } = useAppStore();
  const editorStore = useContext(TiptapEditorStoreContext);
  const isWatching = hasOtherInstances(element) && !isEditing;
  const isSameText = () => getLinkedElementId(getCurrentlyEditingElement(getState())) === getLinkedElementId(element);

  const doc = useSyncExternalStore((isWatching && editorStore?.subscribe) || subscribeToNothing, () => {
    const editor = isWatching && editorStore ? getActiveTiptapEditor(editorStore.getState())?.instance : undefined;
    return editor?.isEditable && isSameText() ? editor.state.doc : undefined;
  });
  const blocks = useSyncExternalStore(isWatching ? subscribeToBlockEditor : subscribeToNothing, () => {
    const editor = isWatching ? getActiveBlockEditor() : undefined;
    return editor && isSameText() ? editor.getContent() : undefined;
  });

  return useMemo(() => doc?.toJSON() ?? blocks, [doc, blocks]);
}
