import { EditorState, Modifier, RichUtils } from 'draft-js';
import { mergeContent } from '../customRichUtils/blocks.ts';
import {
  getClosestEntityRangeToSelection,
  getEntityAndRangeAtPoint,
  getFirstEntityInSelection,
  setLink,
} from '../customRichUtils/entities.ts';
import {
  getAllSelectionInlineStyles,
  getDifferenceFromInherited,
  shouldOverrideCurrentInlineStyle,
} from '../customRichUtils/inlineStyles.ts';
import {
  createSelection,
  forceFocus,
  getRangeEndPoint,
  getRangeStartPoint,
  getSelectionRange,
} from '../customRichUtils/selection.ts';
import { handleCodeBlockCommand } from '../plugins/codeEditor/handleCodeBlockCommand.ts';
import { STYLE_COMMAND_TYPES, STYLE_COMMANDS } from '../richText/richTextConstants.ts';
import type { ColorStyleChange, EntityChange, StyleChange } from './editorActions.ts';

export function handleStyleCommand(editorState: EditorState, { styleCommand }: StyleChange) {
  if (styleCommand === STYLE_COMMANDS.CODE_BLOCK) return handleCodeBlockCommand(editorState, styleCommand);
  return STYLE_COMMAND_TYPES[styleCommand] === 'INLINE'
    ? RichUtils.toggleInlineStyle(editorState, styleCommand)
    : RichUtils.toggleBlockType(editorState, styleCommand);
}

function setNextTypedStyles(editorState: EditorState, added: string[], removed: string[]) {
  const wanted = getAllSelectionInlineStyles(editorState).subtract(removed).union(added);
  const isEmptyLine = shouldOverrideCurrentInlineStyle(editorState);
  const override = isEmptyLine ? getDifferenceFromInherited(editorState, wanted) : wanted;
  return EditorState.setInlineStyleOverride(editorState, override);
}

export function handleColorStyleCommand(editorState: EditorState, change: ColorStyleChange) {
  const { addedStyles = [], removedStyles = [] } = change;
  const selection = editorState.getSelection();
  if (selection.isCollapsed()) return setNextTypedStyles(editorState, addedStyles, removedStyles);

  let content = editorState.getCurrentContent();
  for (const style of removedStyles) content = Modifier.removeInlineStyle(content, selection, style);
  for (const style of addedStyles) content = Modifier.applyInlineStyle(content, selection, style);
  return EditorState.push(editorState, content, 'change-inline-style');
}

/**
 * Makes a new entity for every change: the framework changes them in place, where no undo could reach them. Behind
 * selected words that were linked, one writes on.
 */
export function handleEntityChange(editorState: EditorState, { entityType, mutability, data }: EntityChange) {
  const content = editorState.getCurrentContent();
  const selection = editorState.getSelection();
  const heldKey = getFirstEntityInSelection(editorState);
  const isHeld = heldKey && content.getEntity(heldKey).getType() === entityType;
  const held = isHeld && selection.isCollapsed() ? getClosestEntityRangeToSelection(editorState, heldKey) : undefined;
  if (selection.isCollapsed() && !held) return editorState;

  const target = held ? createSelection(getRangeStartPoint(held), getRangeEndPoint(held)) : selection;
  const entityKey = content.createEntity(entityType, mutability, data).getLastCreatedEntityKey();
  const caret = createSelection(getRangeEndPoint(getSelectionRange(selection)));
  const linked = mergeContent(Modifier.applyEntity(content, target, entityKey), { selectionAfter: caret });
  return forceFocus(EditorState.push(editorState, linked, 'apply-entity'), caret);
}

/** Reaches from the start of the first entity that the selection touches to the end of the last. */
function getSelectionToModify(editorState: EditorState) {
  const selection = editorState.getSelection();
  const range = getSelectionRange(selection);
  const getRangeAt = (key: string, offset: number) =>
    getEntityAndRangeAtPoint(editorState, { key, offset: Math.max(offset, 0) })?.entityRange;
  const last = getRangeAt(range.endKey, range.endOffset - 1) ?? (selection.isCollapsed() ? undefined : range);
  const first = (selection.isCollapsed() && last) || getRangeAt(range.startKey, range.startOffset);
  return createSelection(getRangeStartPoint(first ?? range), getRangeEndPoint(last ?? first ?? range));
}

export const handleEntityRemoval = (editorState: EditorState) =>
  forceFocus(setLink(editorState, getSelectionToModify(editorState), null), editorState.getSelection());

/** Forgets all steps, so that whatever comes next begins a history of its own. */
export function handleEditorUndoRedoClear(editorState: EditorState) {
  const noSteps = editorState.getUndoStack().clear();
  return EditorState.set(editorState, { undoStack: noSteps, redoStack: noSteps });
}
