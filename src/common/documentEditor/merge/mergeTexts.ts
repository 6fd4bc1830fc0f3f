// How two edits of one text become one:
//
// 1. Each document is laid out as a row of lines, which know the lists and quotations that they stand in (textLines).
// 2. Each character is told from all others, so that it can be found in the other texts. The texts say where their
//    characters come from (textOrigin). For one that does not, it is guessed from the words that it has in common with
//    the base (guessOrigin).
// 3. Where one of the two has moved a line, it moves in the other texts too. All have the same order then (followMoves).
// 4. The lines are cut into stretches that are whole in all three texts. The end of a line counts as one too, so that a
//    split paragraph is one stretch more (textTokens).
// 5. For each of the two it is noted which stretches of the base are still there, and what was added between them. One
//    stays if neither has removed it, and looks as whoever changed it wants it. What was added comes in, that of
//    `stored` first, or else what an undo or redo brings back (mergeLines).
// 6. The stretches become lines again (joinStretches), and the lines blocks.

import { isEqualJson } from '../../utils/equality.ts';
import { type JsonContent, type JsonNode, JsonNodeType } from '../jsonContent.ts';
import { getIdentity } from './blockIdentity.ts';
import { adoptIds } from './guessOrigin.ts';
import { type MergeOptions, mergeLines } from './mergeLines.ts';
import { fromLines, toLines } from './textLines.ts';
import {
  type CharacterIds,
  createCharacterIds,
  createOwnRuns,
  readOrigin,
  type TracedLine,
  withOrigin,
} from './textOrigin.ts';

const isSameBlock = (a: JsonNode, b: JsonNode) => isEqualJson(a, b) || getIdentity([a]) === getIdentity([b]);

export const isSameText = (a: JsonContent | undefined, b: JsonContent) =>
  a === b ||
  (a?.content.length === b.content.length && a.content.every((block, index) => isSameBlock(block, b.content[index])));

/** Marks characters of a text that cannot be compared with the base. */
const UNKNOWN = '?';

/** Texts of different roots cannot tell whether their characters are the same. */
const hasSameOrigin = (a: JsonContent | undefined, b: JsonContent) =>
  !a?.origin || a.origin.root !== b.origin?.root || isEqualJson(a.origin.runs, b.origin.runs);

type TracedText = { root: string; lines: TracedLine[] };

function trace(text: Partial<JsonContent>, ids: CharacterIds): TracedText {
  const lines = toLines(text.content ?? []);
  const { root, runs } = readOrigin(text, lines);
  return { root, lines: ids.trace(lines, runs) };
}

/** The lines of a text that was made from the base. */
const followBase = (base: TracedText, { root, lines }: TracedText, ids: CharacterIds) =>
  root === base.root ? lines : adoptIds(base.lines, ids.trace(lines, createOwnRuns(lines, UNKNOWN)), ids);

/**
 * What changes a text without an editor does not say where the characters come from. That is found out while both texts
 * are at hand: after some more edits, a guess would take new words for old ones.
 */
function withOwnOrigin(base: JsonContent | undefined, edited: JsonContent): JsonContent {
  const { origin } = edited;
  if (!base?.origin || (origin?.root === base.origin.root && origin.sum !== base.origin.sum)) return edited;
  const ids = createCharacterIds();
  const [before, after] = [base, edited].map((text) => trace(text, ids));
  if (after.root === before.root) return edited;
  const lines = followBase(before, after, ids);
  return withOrigin(edited, before.root, ids.toRuns(lines.flatMap((line) => line.ids)));
}

/** One text with the edits of two that were both made from `base`. */
export function mergeTexts(
  base: JsonContent | undefined,
  edited: JsonContent,
  stored: JsonContent,
  options: MergeOptions = {},
): JsonContent {
  if (isSameText(base, stored) && hasSameOrigin(base, stored)) return withOwnOrigin(base, edited);
  if (isSameText(base, edited) && hasSameOrigin(base, edited)) return stored;

  const ids = createCharacterIds();
  const before = trace(base ?? {}, ids);
  const [own, others] = [edited, stored].map((text) => followBase(before, trace(text, ids), ids));
  const lines = mergeLines([before.lines, own, others], ids, options);
  const blocks = fromLines(lines);
  const merged = { ...stored, content: blocks.length > 0 ? blocks : [{ type: JsonNodeType.paragraph }] };
  const isTold = [base, edited, stored].some((text) => text?.origin);
  return isTold ? withOrigin(merged, before.root, ids.toRuns(lines.flatMap((line) => line.ids))) : merged;
}
