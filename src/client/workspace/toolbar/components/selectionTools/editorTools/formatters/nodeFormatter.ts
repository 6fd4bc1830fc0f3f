import type { ChainedCommands, Editor } from '@tiptap/core';
import { isTextCentered } from '#client/components/documentEditor/isTextCentered.ts';
import { isListTypeClosestActive } from '#client/components/documentEditor/listQueries.ts';
import { JsonAlignment, JsonMarkType, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import type { BlockStyleName, FinishLinkEdit, TextFormat, TextFormatter, ToggledFormatName } from './textFormatter.ts';

type NodeFormat = {
  isActive: (editor: Editor) => boolean;
  isEnabled?: (editor: Editor) => boolean;
  apply: (commands: ChainedCommands, isActive: boolean) => ChainedCommands;
};

const mark = (type: JsonMarkType): NodeFormat => ({
  isActive: (editor) => editor.isActive(type),
  apply: (commands) => commands.toggleMark(type),
});

const list = (type: JsonNodeType): NodeFormat => ({
  isActive: isListTypeClosestActive(type),
  apply: (commands) => commands.toggleList(type, JsonNodeType.listItem),
});

const heading = (level: 1 | 2): NodeFormat => ({
  isActive: (editor) => editor.isActive(JsonNodeType.heading, { level }),
  apply: (commands) => commands.setHeading({ level }),
});

const TOGGLED_FORMATS: Record<ToggledFormatName, NodeFormat> = {
  bold: mark(JsonMarkType.bold),
  italic: mark(JsonMarkType.italic),
  strike: mark(JsonMarkType.strike),
  bulletList: list(JsonNodeType.bulletList),
  orderedList: list(JsonNodeType.orderedList),
  center: {
    isActive: ({ state }) => isTextCentered(state),
    // On the way to a text without alignment, such as a to-do, the tools of the former one are asked once more.
    isEnabled: (editor) => 'setTextAlign' in editor.commands && editor.can().setTextAlign(JsonAlignment.center),
    apply: (commands, isActive) => (isActive ? commands.unsetTextAlign() : commands.setTextAlign(JsonAlignment.center)),
  },
};

const BLOCK_STYLES: Record<BlockStyleName, NodeFormat> = {
  'header-one': heading(1),
  'header-two': heading(2),
  unstyled: {
    isActive: (editor) => editor.isActive(JsonNodeType.paragraph) && !editor.isActive(JsonNodeType.blockquote),
    apply: (commands) => commands.clearBlockNodes(),
  },
  'small-text': {
    isActive: (editor) => editor.isActive(JsonNodeType.smallText),
    apply: (commands) => commands.setSmallText(),
  },
  'code-block': {
    isActive: (editor) => editor.isActive(JsonNodeType.codeBlock),
    apply: (commands) => commands.toggleCodeBlock(),
  },
  blockquote: {
    isActive: (editor) => editor.isActive(JsonNodeType.blockquote),
    apply: (commands) => commands.toggleBlockquote(),
  },
};

const getLinkUrl = (editor: Editor): string => editor.getAttributes(JsonMarkType.link).href ?? '';

function startLinkEdit(editor: Editor): FinishLinkEdit {
  const { from, to } = editor.state.selection;
  const href = getLinkUrl(editor);
  if (href) editor.commands.extendMarkRange(JsonMarkType.link, { href });
  editor.commands.markSelection('virtual-selection');

  return (url) => {
    if (editor.isDestroyed) return;
    if (url === '') editor.commands.unsetLink();
    else if (url) editor.commands.setLink({ href: url });
    // Behind selected words that were linked, one writes on. A caret goes back to where it stood.
    const isRangeLinked = !!url && from < to;
    const selection = isRangeLinked ? editor.state.selection.to : { from, to };
    editor.chain().unmarkSelection().setTextSelection(selection).run();
    if (editor.isEditable) editor.view.focus();
  };
}

export function createNodeFormatter(editor: Editor): TextFormatter {
  const bind = ({ isActive, isEnabled, apply }: NodeFormat): TextFormat => ({
    isActive: () => isActive(editor),
    isEnabled: isEnabled && (() => isEnabled(editor)),
    // The focus is elsewhere when the tool was reached by keyboard.
    apply: () => apply(editor.chain().focus(), isActive(editor)).run(),
  });

  return {
    toggled: (name) => bind(TOGGLED_FORMATS[name]),
    blockStyle: (name) => bind(BLOCK_STYLES[name]),
    textColor: (color) => ({
      isActive: () => editor.isActive(JsonMarkType.textStyle, { color }),
      apply: () => editor.chain().setColor(color).run(),
    }),
    highlight: (color) => ({
      isActive: () => editor.isActive(JsonMarkType.highlight, { color }),
      apply: () => editor.chain().setHighlight({ color }).run(),
    }),
    noColor: () => ({
      isActive: () => !editor.isActive(JsonMarkType.textStyle) && !editor.isActive(JsonMarkType.highlight),
      apply: () => editor.chain().unsetColor().unsetHighlight().run(),
    }),
    getLinkUrl: () => getLinkUrl(editor),
    hasRange: () => !editor.state.selection.empty,
    startLinkEdit: () => startLinkEdit(editor),
  };
}
