/*
 * Describes stored rich text as a tree: one doc at the root, blocks that nest through `content`,
 * and text nodes that carry their formatting as marks. The names exist as constants for running
 * code and as types drawn from them. Nothing here checks a stored text; the shapes hold at compile
 * time alone.
 */
import type { TextOrigin } from './merge/textOrigin.ts';

export const JsonNodeType = {
  doc: 'doc',
  paragraph: 'paragraph',
  blockquote: 'blockquote',
  smallText: 'smallText',
  codeBlock: 'codeBlock',
  heading: 'heading',
  bulletList: 'bulletList',
  orderedList: 'orderedList',
  listItem: 'listItem',
  text: 'text',
  taskList: 'taskList',
  taskItem: 'taskItem',
  hardBreak: 'hardBreak',
  /** Only in older texts; a mention is now the mark `textMention`. */
  mention: 'mention',
} as const;
export type JsonNodeType = (typeof JsonNodeType)[keyof typeof JsonNodeType];

export const JsonMarkType = {
  bold: 'bold',
  italic: 'italic',
  underline: 'underline',
  strike: 'strike',
  link: 'link',
  code: 'code',
  textStyle: 'textStyle',
  highlight: 'highlight',
  textMention: 'textMention',
} as const;
export type JsonMarkType = (typeof JsonMarkType)[keyof typeof JsonMarkType];

export const JsonAlignment = { left: 'left', center: 'center' } as const;

export const VALID_QUORVINE_TEXT_COLORS = ['blue', 'green', 'orange', 'red', 'grey'] as const;
export const VALID_QUORVINE_HIGHLIGHT_COLORS = ['darkgrey', 'blue', 'green', 'orange', 'pink', 'grey'] as const;

/** A missing attribute has its default. */
export type JsonNodeAttrs = {
  /**
   * Finds a line again when texts are merged, before its content is tried. A key that two lines of
   * one text share finds neither of them.
   */
  key?: string | null;
  textAlign?: 'left' | 'center' | 'right' | null;
  /**
   * When blocks are compared, 1 counts the same as no level at all, so a text that leaves it out
   * is not taken for changed.
   */
  level?: 1 | 2;
  start?: number;
  checked?: boolean;
  language?: string | null;
  label?: string;
};

export type JsonMarkAttrs = {
  href?: string;
  target?: string | null;
  rel?: string | null;
  class?: string | null;
  color?: string | null;
  mentionKey?: string;
  userId?: string;
  originalText?: string;
};

export type JsonMark = { type: JsonMarkType; attrs?: JsonMarkAttrs };

export type JsonNode = {
  type: JsonNodeType;
  attrs?: JsonNodeAttrs;
  content?: JsonNode[];
  /** Only on text nodes, and never empty. */
  text?: string;
  marks?: JsonMark[];
};

/** Stored rich text in the node format. */
export type JsonContent = { type: typeof JsonNodeType.doc; content: JsonNode[]; origin?: TextOrigin };

/**
 * Typed as plain strings, so that `includes` takes any node name and not only a known one.
 */
export const ALIGNMENT_SUPPORTED_NODE_TYPES: readonly string[] = [
  JsonNodeType.heading,
  JsonNodeType.paragraph,
  JsonNodeType.smallText,
];

/**
 * A code block holds text too, but is not among the types that can be aligned.
 */
const TIPTAP_TEXT_BLOCK_NODE_TYPES: readonly string[] = [
  JsonNodeType.paragraph,
  JsonNodeType.heading,
  JsonNodeType.smallText,
  JsonNodeType.codeBlock,
];

export const isTiptapTextBlockNodeType = (type: string) => TIPTAP_TEXT_BLOCK_NODE_TYPES.includes(type);

export const LIST_CONTAINER_TYPES: ReadonlySet<string> = new Set([
  JsonNodeType.bulletList,
  JsonNodeType.orderedList,
  JsonNodeType.taskList,
]);

export const DEFAULT_TIPTAP_EXTENSION_PRIORITY = 100;
export const DEFAULT_TIPTAP_PARSE_HTML_PRIORITY = 50;

/** An empty node still has its opening and its closing token. */
export const EMPTY_NODE_SIZE = 2;
