import { Extension, Node, textblockTypeInputRule, wrappingInputRule } from '@tiptap/core';
import { Blockquote as BaseBlockquote, inputRegex as blockquoteInputRegex } from '@tiptap/extension-blockquote';
import { Heading as BaseHeading } from '@tiptap/extension-heading';
import { Paragraph as BaseParagraph } from '@tiptap/extension-paragraph';
import {
  ALIGNMENT_SUPPORTED_NODE_TYPES,
  DEFAULT_TIPTAP_PARSE_HTML_PRIORITY,
  JsonAlignment,
  JsonNodeType,
} from '#common/documentEditor/jsonContent.ts';
import { getTextStarts } from '../commands/blockOperations.ts';
import { isTextCentered } from '../isTextCentered.ts';
import { renderNode } from './drawnFromMarkup.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    smallText: { setSmallText: () => ReturnType; toggleSmallText: () => ReturnType };
    textAlign: {
      setTextAlign: (alignment: keyof typeof JsonAlignment) => ReturnType;
      unsetTextAlign: () => ReturnType;
    };
  }
}

export const Paragraph = BaseParagraph.extend({
  renderHTML: renderNode,
  addKeyboardShortcuts: () => ({ 'Mod-Shift-0': ({ editor }) => editor.commands.setParagraph() }),
});

export const Heading = BaseHeading.extend({
  parseHTML: () => [
    { tag: 'h1', attrs: { level: 1 } },
    { tag: 'h2, h3, h4, h5, h6', attrs: { level: 2 } },
  ],
  renderHTML: renderNode,
  addKeyboardShortcuts: () => ({
    'Mod-Shift-1': ({ editor }) => editor.commands.toggleHeading({ level: 1 }),
    'Mod-Shift-2': ({ editor }) => editor.commands.toggleHeading({ level: 2 }),
  }),
  addInputRules() {
    const getAttributes = ([, marker]: RegExpMatchArray) => ({ level: marker.length > 1 ? 2 : 1 });
    return [textblockTypeInputRule({ find: /^(#{1,6})\s$/, type: this.type, getAttributes })];
  },
}).configure({ levels: [1, 2] });

export const SmallText = Node.create({
  name: JsonNodeType.smallText,
  group: 'block',
  content: 'inline*',
  defining: true,
  parseHTML: () => [
    {
      tag: 'p',
      priority: DEFAULT_TIPTAP_PARSE_HTML_PRIORITY + 1,
      preserveWhitespace: 'full',
      getAttrs: ({ style, classList }) => (style.fontSize === 'small' || classList.contains('small-text') ? {} : false),
    },
  ],
  renderHTML: renderNode,
  addCommands() {
    return {
      setSmallText:
        () =>
        ({ commands }) =>
          commands.setNode(this.name),
      toggleSmallText:
        () =>
        ({ commands }) =>
          commands.toggleNode(this.name, JsonNodeType.paragraph),
    };
  },
  addKeyboardShortcuts: () => ({ 'Mod-Shift-9': ({ editor }) => editor.commands.toggleSmallText() }),
});

export const Blockquote = BaseBlockquote.extend({
  content: 'paragraph+',
  renderHTML: renderNode,
  addCommands() {
    return {
      ...this.parent?.(),
      toggleBlockquote:
        () =>
        ({ editor, chain }) => {
          const cleared = chain().clearBlockNodes();
          return (editor.isActive(this.name) ? cleared : cleared.wrapIn(this.name)).run();
        },
    };
  },
  addKeyboardShortcuts() {
    const toggle = () => this.editor.commands.toggleBlockquote();
    return { 'Mod-Shift-b': toggle, 'Mod-Shift-B': toggle, "Mod-'": toggle, 'Mod-"': toggle };
  },
  addInputRules() {
    return [wrappingInputRule({ find: blockquoteInputRegex, type: this.type, joinPredicate: () => false })];
  },
});

export const TextAlign = Extension.create({
  name: 'textAlign',
  addGlobalAttributes: () => [
    {
      types: [...ALIGNMENT_SUPPORTED_NODE_TYPES],
      attributes: {
        textAlign: {
          default: JsonAlignment.left,
          parseHTML: ({ style }) => (['center', 'right'].includes(style.textAlign) ? style.textAlign : null),
        },
      },
    },
  ],
  addCommands: () => ({
    setTextAlign:
      (alignment) =>
      ({ tr, dispatch }) => {
        const starts = getTextStarts(tr.doc, tr.selection.from, tr.selection.to).filter((start) =>
          ALIGNMENT_SUPPORTED_NODE_TYPES.includes(tr.doc.resolve(start).parent.type.name),
        );
        if (dispatch) for (const start of starts) tr.setNodeAttribute(start - 1, 'textAlign', alignment);
        return starts.length > 0;
      },
    unsetTextAlign:
      () =>
      ({ commands }) =>
        commands.setTextAlign(JsonAlignment.left),
  }),
  addKeyboardShortcuts: () => ({
    'Mod-\\': ({ editor: { commands, state } }) =>
      isTextCentered(state) ? commands.unsetTextAlign() : commands.setTextAlign(JsonAlignment.center),
  }),
});
