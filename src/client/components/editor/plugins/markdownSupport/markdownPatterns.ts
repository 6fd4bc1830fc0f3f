import { STYLE_COMMANDS } from '../../richText/richTextConstants.ts';

/** Over the text before the caret. The first that matches holds. */
export const BLOCK_PATTERNS = [
  { type: STYLE_COMMANDS.HEADING, pattern: /^\s*##+$/ },
  { type: STYLE_COMMANDS.LARGE_HEADING, pattern: /^\s*#$/ },
  { type: STYLE_COMMANDS.ORDERED_LIST, pattern: /^\s*1+\.$/ },
  { type: STYLE_COMMANDS.LIST, pattern: /^\s*[*,•-]$/ },
  { type: STYLE_COMMANDS.BLOCKQUOTE, pattern: /^\s*>$/ },
];

function inlinePattern(marker: string, style: string) {
  const edge = `[^${marker}\\s]`;
  const pattern = new RegExp(`(^|\\W)[${marker}](${edge}|${edge}[^${marker}]*${edge})[${marker}]$`);
  return [marker, { style, pattern }] as const;
}

/** By marker; over the text before the caret and the closing marker. Inside a word a marker opens nothing. */
export const INLINE_PATTERNS = new Map([
  inlinePattern('*', STYLE_COMMANDS.BOLD),
  inlinePattern('_', STYLE_COMMANDS.ITALIC),
  inlinePattern('`', STYLE_COMMANDS.CODE),
  inlinePattern('~', STYLE_COMMANDS.STRIKETHROUGH),
]);

/** `[label](address "title")` */
export const HYPERLINK = /\[([^\]]+)]\(([^)"]+)(?: "[^"]+")?\)\s*$/;
