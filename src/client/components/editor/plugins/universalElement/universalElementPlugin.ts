import type { EditorState } from 'draft-js';
import {
  ALL_UNIVERSAL_CARD_CONVERSIONS,
  type ConversionKind,
  findConversion,
  TASK_ONLY,
} from '#client/element/card/universalCard/universalCardText.ts';
import { toTiptapContent } from '#common/documentEditor/conversion/toTiptapContent.ts';
import { editorGetCurrentBlock } from '../../customRichUtils/blocks.ts';
import { toRawContent } from '../../customRichUtils/rawConversion.ts';
import { HANDLER_RETURN_VALUES } from '../../draftjsConstants.ts';
import type { EditorPlugin, PluginFunctions } from '../pluginTypes.ts';

const LINK_AND_TASK = ALL_UNIVERSAL_CARD_CONVERSIONS.filter((kind) => kind !== 'swatch');

/** Saves the text before it becomes an element, so that an undo gives the note back with it. */
function attempt(editorState: EditorState, editor: PluginFunctions, kinds: readonly ConversionKind[]) {
  const { convertNote, saveCurrentContent } = editor.getProps();
  const content = editorState.getCurrentContent();
  if (!convertNote || content.getBlockMap().size > 1) return undefined;

  const kind = findConversion(toTiptapContent(toRawContent(content)))?.kind;
  if (!kind || !kinds.includes(kind)) return undefined;
  saveCurrentContent();
  return convertNote(kinds) ? HANDLER_RETURN_VALUES.handled : undefined;
}

/** A note that holds nothing but an address, a colour or a tick box becomes that element. */
export const universalElementPlugin: EditorPlugin = {
  handleReturn(event, editorState, editor) {
    if (event.shiftKey) return undefined;
    // A colour that was stored as text stays one: more can be written below it.
    const isNew = !!editorState.getLastChangeType();
    return attempt(editorState, editor, isNew ? ALL_UNIVERSAL_CARD_CONVERSIONS : LINK_AND_TASK);
  },

  handleBeforeInput(text, editorState, editor) {
    const offset = editorState.getSelection().getStartOffset();
    if (text === '[' && offset === 0) editor.getProps().onTickBoxBegun?.();
    const block = editorGetCurrentBlock(editorState);
    const endsTickBox = text === ' ' && offset === block.getLength() && block.getText().endsWith(']');
    return endsTickBox ? attempt(editorState, editor, TASK_ONLY) : undefined;
  },
};
