import { Mark, Node } from '@tiptap/core';
import { DEFAULT_TIPTAP_PARSE_HTML_PRIORITY, JsonMarkType, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { renderMark, renderNode } from './drawnFromMarkup.ts';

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
});

/** Only ever comes from stored content. */
export const OldMention = Node.create({
  name: JsonNodeType.mention,
  group: 'inline',
  inline: true,
  addAttributes: () => ({ label: { default: '' } }),
  renderHTML: renderNode,
  renderText: ({ node }) => `@${node.attrs.label}`,
});
