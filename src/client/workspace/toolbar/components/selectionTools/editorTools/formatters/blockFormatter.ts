import type { EditorState } from 'draft-js';
import { editorGetCurrentBlock, getCurrentBlockType } from '#client/components/editor/customRichUtils/blocks.ts';
import { getFirstEntityInSelection } from '#client/components/editor/customRichUtils/entities.ts';
import { editorGetCurrentInlineStyle } from '#client/components/editor/customRichUtils/inlineStyles.ts';
import { toLinkEntity } from '#client/components/editor/plugins/link/linkEntity.ts';
import {
  canBlockTypeAlignCenter,
  getCodeCommand,
  getToggledCentering,
  isCentered,
} from '#client/components/editor/plugins/styleShortcuts/styleCommands.ts';
import {
  getColorStyleChange,
  getSelectedColorStyles,
} from '#client/components/editor/plugins/textColor/getColorStyleChange.ts';
import { toBackgroundStyle, toTextColorStyle } from '#client/components/editor/plugins/textColor/textColorConstants.ts';
import { ENTITIES, STYLE_COMMANDS } from '#client/components/editor/richText/richTextConstants.ts';
import { getActiveBlockEditor } from '#client/components/editor/store/activeBlockEditor.ts';
import {
  type EditorAction,
  editorColorStyleChange,
  editorEntityChange,
  editorEntityRemove,
  editorStyleChange,
  editorUpdateBlockMetadata,
} from '#client/components/editor/store/editorActions.ts';
import { editorStore, getEditorState } from '#client/components/editor/store/editorStore.ts';
import type { FinishLinkEdit, TextFormat, TextFormatter, ToggledFormatName } from './textFormatter.ts';
import './blockFormatter.scss';

const { BLOCKQUOTE, CODE_BLOCK, HEADING, LARGE_HEADING } = STYLE_COMMANDS;
const VIRTUAL_SELECTION = 'virtual-selection';

function send(action: EditorAction) {
  // The focus is elsewhere when the tool was reached by keyboard. Taking it drops the styles chosen for the next key.
  if (!getEditorState()?.getSelection().getHasFocus()) getActiveBlockEditor()?.focus();
  editorStore.dispatch(action);
}

/** `impliedBy` names the block types that have this look anyway. */
function inlineStyle(editorState: EditorState, styleCommand: string, impliedBy: string[] = []): TextFormat {
  const isEnabled = () => !impliedBy.includes(getCurrentBlockType(editorState));
  return {
    isEnabled,
    isActive: () => isEnabled() && editorGetCurrentInlineStyle(editorState).has(styleCommand),
    apply: () => send(editorStyleChange({ styleCommand })),
  };
}

const blockType = (editorState: EditorState, type: string): TextFormat => ({
  isActive: () => getCurrentBlockType(editorState) === type,
  apply: () => send(editorStyleChange({ styleCommand: type === CODE_BLOCK ? getCodeCommand(editorState) : type })),
});

const color = (editorState: EditorState, style?: string): TextFormat => ({
  isActive() {
    const styles = getSelectedColorStyles(editorState);
    return style ? styles.includes(style) : styles.length === 0;
  },
  apply: () => send(editorColorStyleChange(getColorStyleChange(editorState, style))),
});

const TOGGLED_FORMATS: Record<ToggledFormatName, (editorState: EditorState) => TextFormat> = {
  bold: (editorState) => inlineStyle(editorState, STYLE_COMMANDS.BOLD, [LARGE_HEADING, HEADING]),
  italic: (editorState) => inlineStyle(editorState, STYLE_COMMANDS.ITALIC, [BLOCKQUOTE]),
  strike: (editorState) => inlineStyle(editorState, STYLE_COMMANDS.STRIKETHROUGH),
  bulletList: (editorState) => blockType(editorState, STYLE_COMMANDS.LIST),
  orderedList: (editorState) => blockType(editorState, STYLE_COMMANDS.ORDERED_LIST),
  center: (editorState) => ({
    isActive: () => isCentered(editorGetCurrentBlock(editorState)),
    isEnabled: () => canBlockTypeAlignCenter(getCurrentBlockType(editorState)),
    apply: () => send(editorUpdateBlockMetadata(getToggledCentering(editorState))),
  }),
};

function getLinkUrl(editorState: EditorState) {
  const entityKey = getFirstEntityInSelection(editorState);
  const entity = entityKey ? editorState.getCurrentContent().getEntity(entityKey) : undefined;
  const url: unknown = entity?.getType() === ENTITIES.LINK && entity.getData()?.url;
  return typeof url === 'string' ? url : '';
}

/** During the edit the browser paints the selected range: a style in the text could be saved with it. */
function startLinkEdit(editorState: EditorState): FinishLinkEdit {
  const editor = getActiveBlockEditor();
  const selection = window.getSelection();
  if (selection?.rangeCount)
    CSS.highlights?.set(VIRTUAL_SELECTION, new Highlight(selection.getRangeAt(0).cloneRange()));

  return (url) => {
    CSS.highlights?.delete(VIRTUAL_SELECTION);
    if (getActiveBlockEditor() !== editor) return;
    const isSame = url === undefined || (url === getLinkUrl(editorState) && editorState.getSelection().isCollapsed());
    if (isSame) editor?.focus();
    else send(url ? editorEntityChange(toLinkEntity(url)) : editorEntityRemove());
  };
}

export const subscribe = editorStore.subscribe;

export function getFormatter(): TextFormatter | undefined {
  const editorState = getEditorState();
  if (!editorState) return undefined;
  return {
    toggled: (name) => TOGGLED_FORMATS[name](editorState),
    blockStyle: (name) => blockType(editorState, name),
    textColor: (name) => color(editorState, toTextColorStyle(name)),
    highlight: (name) => color(editorState, toBackgroundStyle(name)),
    noColor: () => color(editorState),
    getLinkUrl: () => getLinkUrl(editorState),
    hasRange: () => !editorState.getSelection().isCollapsed(),
    startLinkEdit: () => startLinkEdit(editorState),
  };
}
