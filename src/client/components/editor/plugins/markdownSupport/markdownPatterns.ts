import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';
import { toBackgroundStyle } from '../textColor/textColorConstants.ts';

const BLOCK_TYPE_PATTERNS = [
  { type: STYLE_COMMANDS.HEADING, pattern: /^\s*##+$/ },
  { type: STYLE_COMMANDS.LARGE_HEADING, pattern: /^\s*#$/ },
  { type: STYLE_COMMANDS.ORDERED_LIST, pattern: /^\s*1+\.$/ },
  { type: STYLE_COMMANDS.LIST, pattern: /^\s*[*+,•-]$/ },
  { type: STYLE_COMMANDS.BLOCKQUOTE, pattern: /^\s*>$/ },
];

/** Inside a word a marker opens nothing. */
function createInlineStyleMarkdownRegex(marker: string, markerLength = 1) {
  const edge = `[^${marker}\\s]`;
  const markers = `[${marker}]{${markerLength}}`;
  return new RegExp(`(^|\\W)${markers}(${edge}|${edge}[^${marker}]*${edge})${markers}$`);
}

/** The styles that can be typed, by the character that completes them. */
const INLINE_STYLE_PATTERNS = new Map([
  ['*', { inlineStyle: STYLE_COMMANDS.BOLD, pattern: createInlineStyleMarkdownRegex('*') }],
  ['_', { inlineStyle: STYLE_COMMANDS.ITALIC, pattern: createInlineStyleMarkdownRegex('_') }],
  ['`', { inlineStyle: STYLE_COMMANDS.CODE, pattern: createInlineStyleMarkdownRegex('`') }],
  ['~', { inlineStyle: STYLE_COMMANDS.STRIKETHROUGH, pattern: createInlineStyleMarkdownRegex('~') }],
  ['=', { inlineStyle: toBackgroundStyle('green'), pattern: createInlineStyleMarkdownRegex('=', 2) }],
]);

/** `[label](address "title")` */
export const HYPERLINK = /\[([^\]]+)]\(([^)"]+)(?: "[^"]+")?\)\s*$/;

/** The type of block that a space makes of the text before the caret. */
export const matchBlockTypeMarkdown = (text: string) =>
  BLOCK_TYPE_PATTERNS.find(({ pattern }) => pattern.test(text))?.type;

/** The style that a typed character completes. The text is the one before the caret, with that character. */
export function matchInlineStyleMarkdown(text: string) {
  const { pattern, inlineStyle } = INLINE_STYLE_PATTERNS.get(text.slice(-1)) ?? {};
  const match = pattern?.exec(text);
  return match && inlineStyle ? { match, inlineStyle } : undefined;
}
