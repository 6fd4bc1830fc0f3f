import type { ContentBlock } from 'draft-js';

/** The pattern must be global. */
export function findWithRegex(pattern: RegExp, block: ContentBlock, callback: (start: number, end: number) => void) {
  for (const match of block.getText().matchAll(pattern)) callback(match.index, match.index + match[0].length);
}
