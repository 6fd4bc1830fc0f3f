import { Mark, Node } from '@tiptap/core';
import { closeHistory } from '@tiptap/pm/history';
import { DEFAULT_TIPTAP_PARSE_HTML_PRIORITY, JsonMarkType, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import {
  createBreakingPlugin,
  createCursorSkipPlugin,
  createDeletingPlugin,
  createPunctuationPlugin,
  getCursorSkipShortcuts,
  markNewMention,
  settleMentions,
} from '../mentions/mentionPlugins.ts';
import type { Range } from '../mentions/mentionQueries.ts';
import { renderMark, renderNode } from './drawnFromMarkup.ts';

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    textMention: {
      /** Puts the mention, and a space, in place of the range. */
      createMention: (range: Range, name: string, userId: string, mentionKey: string) => ReturnType;
    };
  }
}

const textAttribute = (name: string) => ({
  default: '',
  parseHTML: (element: HTMLElement) => element.getAttribute(name) ?? '',
});

export const TextMention = Mark.create({
  name: JsonMarkType.textMention,
  inclusive: false,
  excludes: '_',
  exitable: true,
  addAttributes: () => ({
    mentionKey: textAttribute('data-mention-key'),
    userId: textAttribute('data-id'),
    originalText: textAttribute('data-original-text'),
  }),
  parseHTML: () => [
    { tag: 'span[data-mention-key]:not([data-mention-key=""])', priority: DEFAULT_TIPTAP_PARSE_HTML_PRIORITY + 1 },
  ],
  renderHTML: renderMark,

  addCommands() {
    return {
      createMention:
        ({ from, to }, name, userId, mentionKey) =>
        ({ tr, state: { schema } }) => {
          const originalText = `@${name}`;
          const mention = schema.text(originalText, [this.type.create({ mentionKey, userId, originalText })]);
          // An undo takes back the mention alone, and not what was typed before it.
          closeHistory(tr).replaceWith(from, to, [mention, schema.text(' ')]);
          markNewMention(tr, from + mention.nodeSize + 1);
          return true;
        },
    };
  },

  addKeyboardShortcuts: getCursorSkipShortcuts,
  addProseMirrorPlugins: () => [
    createDeletingPlugin(),
    createBreakingPlugin(),
    createCursorSkipPlugin(),
    createPunctuationPlugin(),
  ],
  onCreate: ({ editor }) => settleMentions(editor),
});

/** An old mention only ever comes from stored content. */
export const OldMention = Node.create({
  name: JsonNodeType.mention,
  group: 'inline',
  inline: true,
  addAttributes: () => ({ label: { default: '' } }),
  renderHTML: renderNode,
  renderText: ({ node }) => `@${node.attrs.label}`,
});
