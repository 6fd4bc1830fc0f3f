import { useSyncExternalStore } from 'react';
import { getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { StyledButton } from '../../../components/buttons/StyledButton.tsx';
import { getActiveTiptapEditor } from '../../../components/documentEditor/store/activeTiptapEditor.ts';
import { useTiptapEditorStore } from '../../../components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { getSelectedElements } from '../../../element/selection/selectedElementsSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import type { RootState } from '../../../store/storeTypes.ts';
import { DebugJson, DebugSection, LabeledSettingsRow } from '../debugInputs.tsx';
import { convertSelectionToTiptap, isBlockTextSelected } from './editorConversion.ts';

function getLoneSelectedText(state: RootState) {
  const elements = getSelectedElements(state);
  return elements.size === 1 ? getTextContent(elements.first()) : undefined;
}

export function TiptapEditorDebugToolPopup() {
  const dispatch = useAppDispatch();
  const canConvert = useAppSelector(isBlockTextSelected);
  const storedText = useAppSelector(getLoneSelectedText);
  const store = useTiptapEditorStore();
  const editor = useSyncExternalStore(store.subscribe, () => getActiveTiptapEditor(store.getState()))?.instance;
  const spec = editor?.schema.spec;

  return (
    <>
      <div className="button-row">
        <span>Convert elements to Tiptap</span>
        <StyledButton className="thin" disabled={!canConvert} onClick={() => dispatch(convertSelectionToTiptap())}>
          Convert
        </StyledButton>
      </div>
      <LabeledSettingsRow label="Highlight Tiptap/DraftJS editors" toolProp="highlightEditors" />
      <DebugSection title="Contents" open>
        <DebugJson label="Contents" value={editor?.getJSON() ?? storedText} />
      </DebugSection>
      <DebugSection title="Selection" open>
        <DebugJson label="Selection" value={editor?.state.selection} />
      </DebugSection>
      <DebugSection title="Schema">
        <DebugJson label="Schema" value={spec && { nodes: spec.nodes.toObject(), marks: spec.marks.toObject() }} />
      </DebugSection>
    </>
  );
}
