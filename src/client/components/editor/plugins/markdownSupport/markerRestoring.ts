import { EditorState, Modifier } from 'draft-js';
import { editorGetTextPriorToSelection, getCurrentBlockType } from '../../customRichUtils/blocks.ts';
import { removeEditorContext, setEditorContext } from '../../store/editorActions.ts';
import { editorStore, getEditorContext, getSelectionEditorContextKey } from '../../store/editorStore.ts';

type Replacement = { typedText: string; oldType: string; newType: string };

/** Notes the marker that a typed space has turned into a block type, for the place where that left the caret. */
export function handleBlockTypeContextChange(before: EditorState, after: EditorState) {
  const [oldType, newType] = [getCurrentBlockType(before), getCurrentBlockType(after)];
  if (oldType === newType) return;
  const replacement: Replacement = { typedText: `${editorGetTextPriorToSelection(before)} `, oldType, newType };
  editorStore.dispatch(setEditorContext(getSelectionEditorContextKey(after), replacement));
}

/** Brings a marker back once, and only while the block still has the type that the marker gave it. */
export function restoreMarker(editorState: EditorState) {
  const contextKey = getSelectionEditorContextKey(editorState);
  const replacement = getEditorContext(contextKey) as Replacement | undefined;
  if (!replacement) return undefined;
  editorStore.dispatch(removeEditorContext(contextKey));
  if (getCurrentBlockType(editorState) !== replacement.newType) return undefined;

  const typed = Modifier.insertText(editorState.getCurrentContent(), editorState.getSelection(), replacement.typedText);
  const content = Modifier.setBlockType(typed, typed.getSelectionAfter(), replacement.oldType);
  return EditorState.push(editorState, content, 'change-block-type');
}
