/*
 * Shows the contents, selection and schema of the active Tiptap editor as JSON, and converts the
 * selected elements between Tiptap and Draft text. The editor comes from a store of its own, while
 * the kind of text selected comes from the app's store. Without an active editor, the contents
 * fall back to the stored text of a lone selected element.
 */
import { useSyncExternalStore } from 'react';
import { getActiveTiptapEditor } from '#client/components/documentEditor/store/activeTiptapEditor.ts';
import { useTiptapEditorStore } from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { ToggleInput } from '#client/components/form/fields/ToggleInput.tsx';
import { getSelectedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { DebugJson, DebugSection, LabeledSettingsRow } from '../debugInputs.tsx';
import {
  convertSelectionToDraft,
  convertSelectionToTiptap,
  isBlockTextSelected,
  isNodeTextSelected,
} from './editorConversion.ts';

function getLoneSelectedText(state: RootState) {
  // With no element or several selected there is no single text to show.
  const elements = getSelectedElements(state);
  return elements.size === 1 ? getTextContent(elements.first()) : undefined;
}

export function TiptapEditorDebugToolPopup() {
  const dispatch = useAppDispatch();
  // The convert switch is on only if node text is selected without block text. A mixed selection
  // therefore shows as off, and switching it on converts to Tiptap; with neither kind the switch
  // is disabled.
  const hasBlockText = useAppSelector(isBlockTextSelected);
  const hasNodeText = useAppSelector(isNodeTextSelected);
  const storedText = useAppSelector(getLoneSelectedText);
  const store = useTiptapEditorStore();
  // The selector has to answer the same object while the store is unchanged, or
  // useSyncExternalStore would keep rendering.
  const editor = useSyncExternalStore(store.subscribe, () => getActiveTiptapEditor(store.getState()))?.instance;
  // Its nodes and marks are ordered maps, which are turned into plain objects further down so that
  // the JSON shows them by name.
  const spec = editor?.schema.spec;

  return (
    <>
      <ToggleInput
        label="Convert elements to Tiptap"
        active={hasNodeText && !hasBlockText}
        disabled={!hasNodeText && !hasBlockText}
        onChange={({ target }) => dispatch(target.checked ? convertSelectionToTiptap() : convertSelectionToDraft())}
      />
      <LabeledSettingsRow label="Highlight Tiptap/DraftJS editors" toolProp="highlightEditors" />
      <DebugSection title="Contents" open>
        <DebugJson
          label="Contents"
          className={classNames('editor-contents', { 'has-content': editor })}
          value={editor?.getJSON() ?? storedText ?? null}
        />
      </DebugSection>
      <DebugSection title="Selection" open>
        <DebugJson
          label="Selection"
          className={classNames('editor-selection', { 'has-content': editor && !editor.state.selection.empty })}
          value={editor?.state.selection ?? ''}
        />
      </DebugSection>
      <DebugSection title="Schema">
        <DebugJson
          label="Schema"
          className={classNames('editor-contents', { 'has-content': spec })}
          value={spec ? { nodes: spec.nodes.toObject(), marks: spec.marks.toObject() } : ''}
        />
      </DebugSection>
    </>
  );
}
