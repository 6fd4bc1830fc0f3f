import { CharacterMetadata, type DraftInlineStyle, EditorState, Modifier } from 'draft-js';
import { editorGetCurrentBlock } from './blocks.ts';
import { getSelectionBlockMap, getSelectionRange, selectInBlock } from './selection.ts';

/** The framework has its own version of the persistent collections, so its sets are made from one of its own. */
const NO_STYLES: DraftInlineStyle = CharacterMetadata.create().getStyle();

/** Whether the caret stands in an empty line, which the framework would give the styles of the text above. */
export const shouldOverrideCurrentInlineStyle = (editorState: EditorState) =>
  editorState.getSelection().isCollapsed() &&
  editorState.getCurrentContent().getBlockMap().size > 1 &&
  editorGetCurrentBlock(editorState).getLength() === 0;

/**
 * Leads from the wanted styles to the override, and back. In an empty line the framework toggles the override from the
 * inherited styles, so only its difference from them counts.
 */
export function getDifferenceFromInherited(editorState: EditorState, styles: DraftInlineStyle): DraftInlineStyle {
  const inherited = EditorState.set(editorState, { inlineStyleOverride: null }).getCurrentInlineStyle();
  return styles.subtract(inherited).union(inherited.subtract(styles));
}

/** The styles that a character typed now would get. */
export function editorGetCurrentInlineStyle(editorState: EditorState): DraftInlineStyle {
  if (!shouldOverrideCurrentInlineStyle(editorState)) return editorState.getCurrentInlineStyle();
  const override = editorState.getInlineStyleOverride();
  return override ? getDifferenceFromInherited(editorState, override) : NO_STYLES;
}

/** Every style that some selected character has, in the order of first appearance. */
export function getAllSelectionInlineStyles(editorState: EditorState): DraftInlineStyle {
  const selection = editorState.getSelection();
  if (selection.isCollapsed()) return editorGetCurrentInlineStyle(editorState);
  const { startKey, startOffset, endKey, endOffset } = getSelectionRange(selection);
  let styles = NO_STYLES;
  for (const block of getSelectionBlockMap(editorState).valueSeq().toArray()) {
    const start = block.getKey() === startKey ? startOffset : 0;
    const end = block.getKey() === endKey ? endOffset : block.getLength();
    for (let offset = start; offset < end; offset++) styles = styles.union(block.getInlineStyleAt(offset));
  }
  return styles;
}

/**
 * Completes inline markdown. The match is over the text before the caret and the closing marker, which is not yet in
 * the content. Its first group is what stands before the opening marker, its second the text between the markers.
 */
export function changeCurrentInlineStyle(editorState: EditorState, match: RegExpExecArray, style: string) {
  const [whole, lead, text] = match;
  const block = editorGetCurrentBlock(editorState);
  const start = match.index + lead.length;
  const marked = selectInBlock(block.getKey(), start, match.index + whole.length - 1);
  const styles = block.getInlineStyleAt(start).add(style);
  const content = Modifier.replaceText(editorState.getCurrentContent(), marked, text, styles);
  const changed = EditorState.push(editorState, content, 'change-inline-style');
  return EditorState.setInlineStyleOverride(changed, editorState.getCurrentInlineStyle());
}
