// How two edits of one text become one:
//
// 1. Each document is laid out as a row of lines, which know the lists and quotations that they stand in (textLines).
// 2. Each sign is told from all others, so that it can be found in the other texts. The texts say where their signs come
//    from (textOrigin). For one that does not, it is guessed from the words that it has in common with the base
//    (guessOrigin).
// 3. Where one of the two has moved a line, it moves in the other texts too. All have the same order then (followMoves).
// 4. The lines are cut into stretches that are whole in all three texts. The end of a line counts as one too, so that a
//    split paragraph is one stretch more (textTokens).
// 5. For each of the two it is noted which stretches of the base are still there, and what was added between them. One
//    stays if neither has removed it, and looks as whoever changed it wants it. What was added comes in, that of
//    `stored` first (mergeLines).
// 6. The stretches become lines again (joinStretches), and the lines blocks.

import { isEqualJson } from '../../utils/equality.ts';
import { type JsonContent, type JsonNode, JsonNodeType } from '../jsonContent.ts';
import { getIdentity } from './blockIdentity.ts';
import { adoptIds } from './guessOrigin.ts';
import { mergeLines } from './mergeLines.ts';
import { fromLines, toLines } from './textLines.ts';
import { createOwnRuns, createSignIds, readOrigin, withOrigin } from './textOrigin.ts';

const isSameBlock = (a: JsonNode, b: JsonNode) => isEqualJson(a, b) || getIdentity([a]) === getIdentity([b]);

export const isSameText = (a: JsonContent | undefined, b: JsonContent) =>
  a === b ||
  (a?.content.length === b.content.length && a.content.every((block, index) => isSameBlock(block, b.content[index])));

/** Marks signs of a text that cannot be compared with the base. */
const UNKNOWN = '?';

/** Texts of different roots cannot tell whether their signs are the same. */
const hasSameOrigin = (a: JsonContent | undefined, b: JsonContent) =>
  !a?.origin || a.origin.root !== b.origin?.root || isEqualJson(a.origin.runs, b.origin.runs);

/**
 * One text with the edits of two that were both made from `base`. `isSeen`: whoever made `edited` knows what is stored.
 */
export function mergeTexts(
  base: JsonContent | undefined,
  edited: JsonContent,
  stored: JsonContent,
  isSeen = false,
): JsonContent {
  if (isSameText(base, stored) && hasSameOrigin(base, stored)) return edited;
  if (isSameText(base, edited) && hasSameOrigin(base, edited)) return stored;

  const ids = createSignIds();
  const before = toLines(base?.content ?? []);
  const { root, runs } = readOrigin(base ?? {}, before);
  const old = ids.trace(before, runs);
  const [own, others] = [edited, stored].map((text) => {
    const lines = toLines(text.content);
    const origin = readOrigin(text, lines);
    if (origin.root === root) return ids.trace(lines, origin.runs);
    return adoptIds(old, ids.trace(lines, createOwnRuns(lines, UNKNOWN)), ids);
  });
  const lines = mergeLines([old, own, others], ids, isSeen);
  const blocks = fromLines(lines);
  const merged = { ...stored, content: blocks.length > 0 ? blocks : [{ type: JsonNodeType.paragraph }] };
  const isTold = [base, edited, stored].some((text) => text?.origin);
  return isTold ? withOrigin(merged, root, ids.toRuns(lines.flatMap((line) => line.ids))) : merged;
}
