import type { ContentBlock } from 'draft-js';
import { matchFolded } from '#common/utils/foldText.ts';

/** The pattern must be global. */
export function findWithRegex(pattern: RegExp, block: ContentBlock, callback: (start: number, end: number) => void) {
  for (const match of matchFolded(block.getText(), pattern)) callback(match.index, match.index + match[0].length);
}
