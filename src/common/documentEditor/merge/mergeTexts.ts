// How two edits of one text become one:
//
// 1. Each document is laid out as a row of lines, which know the lists and quotations that they stand in (textLines).
// 2. Where one of the two has moved a line, it moves in the other texts too. All have the same order then (followMoves).
// 3. The lines are cut into words. The end of a line counts as a word, so that a split paragraph is one word more
//    (textTokens).
// 4. For each of the two it is noted which words of the base are still there, and what was added between them. A word
//    stays if neither has removed it, and looks as whoever changed it wants it. What was added comes in, that of
//    `stored` first (mergeLines).
// 5. The words become lines again, and the lines blocks.

import { isEqualJson } from '../../utils/equality.ts';
import { type JsonContent, type JsonNode, JsonNodeType } from '../jsonContent.ts';
import { getIdentity } from './blockIdentity.ts';
import { mergeLines } from './mergeLines.ts';
import { fromLines, toLines } from './textLines.ts';

const isSameBlock = (a: JsonNode, b: JsonNode) => isEqualJson(a, b) || getIdentity([a]) === getIdentity([b]);

export const isSameText = (a: JsonContent | undefined, b: JsonContent) =>
  a === b ||
  (a?.content.length === b.content.length && a.content.every((block, index) => isSameBlock(block, b.content[index])));

/** One text with the edits of two that were both made from `base`: line by line, and within a line word by word. */
export function mergeTexts(base: JsonContent | undefined, edited: JsonContent, stored: JsonContent): JsonContent {
  if (isSameText(base, stored) || isSameText(edited, stored)) return edited;
  if (isSameText(base, edited)) return stored;
  const [before, own, other] = [base, edited, stored].map((text) => toLines(text?.content ?? []));
  const content = fromLines(mergeLines(before, own, other));
  return { ...stored, content: content.length > 0 ? content : [{ type: JsonNodeType.paragraph }] };
}
