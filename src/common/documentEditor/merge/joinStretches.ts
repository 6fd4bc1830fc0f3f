/*
 * Turns merged tokens back into lines. Stretches gather until an end token closes their line, and
 * each is first fitted to the one before it, where a blank may be cut away or put in. That choice
 * looks back at the two merged texts through `places`, so `places` and `texts` must list the sides
 * in the same order.
 */
import { once } from 'es-toolkit';
import { isEqualJson } from '../../utils/equality.ts';
import { createTextNode } from '../conversion/convertSimpleString.ts';
import { type JsonNode, JsonNodeType } from '../jsonContent.ts';
import type { Placed } from './mergeLines.ts';
import { type CharacterIds, countCharacters, type TracedLine } from './textOrigin.ts';
import { isEnd, type Token } from './textTokens.ts';
import { UNSPACED_SCRIPTS } from './wordPattern.ts';

type Stretch = Placed & { id: number; node: JsonNode };

type CreateBlank = (left: Stretch, right: Stretch) => Stretch;

/**
 * Whatever is not text reads as a line break, so no blank is put in beside it.
 */
const getText = ({ node }: Pick<Token, 'node'>) => (node?.type === JsonNodeType.text ? (node.text ?? '') : '\n');

const STICKS_TO_NEXT = new RegExp(`[\\s\\p{Ps}\\p{Pi}${UNSPACED_SCRIPTS}]$`, 'u');
const STICKS_TO_LAST = new RegExp(`^[\\s\\p{Pe}\\p{Pf}.,;:!?…%${UNSPACED_SCRIPTS}]`, 'u');

/**
 * The id moves on with the text: " bar" from id 10 becomes "bar" from 11, so the remaining
 * characters keep their ids. A lone blank leaves no stretch at all.
 */
function withoutFirstCharacter({ id, node, ...stretch }: Stretch): Stretch[] {
  const text = node.text?.slice(1);
  return text ? [{ ...stretch, id: id + 1, node: { ...node, text } }] : [];
}

const startsLine = ({ places }: Stretch, texts: readonly Token[][]) =>
  places.some((place, side) => place !== undefined && (place === 0 || isEnd(texts[side][place - 1])));

/**
 * Two stretches that stand side by side only now, because each of the two has written or removed something there, are
 * parted by one blank, if they were before.
 */
function meet(left: Stretch | undefined, right: Stretch, texts: readonly Token[][], createBlank: CreateBlank) {
  // A blank at the front of a line is cut only if the stretch began no line in either text.
  if (!left) return /^ /.test(getText(right)) && !startsLine(right, texts) ? withoutFirstCharacter(right) : [right];
  const shared = texts.flatMap((text, side) => {
    const [from, to] = [left.places[side], right.places[side]];
    return from === undefined || to === undefined ? [] : [{ text, from, to }];
  });
  if (shared.some(({ from, to }) => to === from + 1)) return [right];

  const [text, next] = [getText(left), getText(right)];
  // Two blanks would meet here: "one " and " two" become "one two".
  if (/ $/.test(text) && /^ /.test(next)) return withoutFirstCharacter(right);
  const isParted = ({ text, from, to }: (typeof shared)[number]) =>
    text.slice(from + 1, to).some((token) => isEnd(token) || /\s/.test(getText(token)));
  // If what stood between them held neither a blank nor a line end, they close up without one.
  if (STICKS_TO_NEXT.test(text) || STICKS_TO_LAST.test(next) || (shared.length > 0 && !shared.some(isParted)))
    return [right];
  return [createBlank(left, right), right];
}

const listIds = (first: number, node: JsonNode) => Array.from({ length: countCharacters(node) }, (_, at) => first + at);

function createLine(stretches: readonly Stretch[], path: TracedLine['path']): TracedLine {
  const line: TracedLine = { path, content: [], ids: [] };
  for (const { id, node } of stretches) {
    for (const each of listIds(id, node)) line.ids.push(each);
    const last = line.content.at(-1);
    // The last node grows in place, so each node is copied when it enters the line; otherwise the
    // tokens would change too.
    if (last?.text && node.text && isEqualJson(last.marks, node.marks)) last.text += node.text;
    else line.content.push({ ...node });
  }
  return line;
}

/** Makes lines of the merged tokens. */
export function joinStretches(merged: readonly Placed[], texts: readonly Token[][], ids: CharacterIds): TracedLine[] {
  // Listing the id of every character waits until a blank is needed, and is then done once.
  const listTaken = once(
    () => new Set(texts.flat().flatMap(({ id, node }) => (id !== undefined && node ? listIds(id, node) : []))),
  );
  const createBlank: CreateBlank = (left, right) => ({
    id: ids.createBlankId(right.id, listTaken()),
    node: createTextNode(' ', left.node.marks),
    places: [],
  });
  const lines: TracedLine[] = [];
  let stretches: Stretch[] = [];
  for (const token of merged) {
    if (token.node) {
      for (const stretch of meet(stretches.at(-1), token as Stretch, texts, createBlank)) stretches.push(stretch);
    } else if (token.path && !(token.isLoose && stretches.length === 0)) {
      // A loose end with nothing before it never gets here, so a removed line disappears unless
      // some text in it is left.
      lines.push(createLine(stretches, token.path));
      stretches = [];
    }
  }
  return lines;
}
