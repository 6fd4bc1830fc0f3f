// Two people who make the same correction at once have written one word, not two. So what takes the place of words is named
// by those and by itself, not by its author: the merge then finds the same characters in both texts.

import { sumBy } from 'es-toolkit';
import { hashString } from '../../utils/hashString.ts';
import { matchSequences } from '../../utils/matchSequences.ts';
import { countShared } from './mergeLines.ts';
import type { Line } from './textLines.ts';
import { type CharacterIds, createCharacterIds, getLineText, type OriginRun, type TracedLine } from './textOrigin.ts';
import { WORD_PATTERN } from './wordPattern.ts';

/** A word, or the blanks between two. */
type Piece = { line: TracedLine; text: string; from: number; to: number };

const PIECE = new RegExp(`\\s+|${WORD_PATTERN}`, 'gu');

const readPieces = (line: TracedLine): Piece[] =>
  [...getLineText(line).matchAll(PIECE)].map(({ 0: text, index }) => ({
    ...{ line, text },
    ...{ from: index, to: index + text.length },
  }));

const readIds = ({ line, from, to }: Pick<Piece, 'line' | 'from' | 'to'>) => line.ids.slice(from, to);

/** The pieces that have gone, each time with those that stand in their place. */
function listChanges(before: readonly Piece[], after: readonly Piece[]) {
  const [old, now] = [before, after].map((pieces) => pieces.map((piece) => readIds(piece).join()));
  let [from, nowFrom] = [0, 0];
  return [...matchSequences(old, now), [old.length, now.length]].map(([to, nowTo]) => {
    const change = [before.slice(from, to), after.slice(nowFrom, nowTo)];
    [from, nowFrom] = [to + 1, nowTo + 1];
    return change;
  });
}

/** One piece that reaches from the first to the last, if they stand in one line. */
function join(pieces: readonly Piece[]): Piece | undefined {
  const [first, last] = [pieces[0], pieces.at(-1)];
  if (!last || first.line !== last.line) return undefined;
  return { ...first, to: last.to, text: pieces.map(({ text }) => text).join('') };
}

/** With more characters in the changed lines, to look for corrections would take longer than the merge itself. */
const MAX_CHARACTERS = 20_000;

/** Gives the characters in `after` that replace some of those in `before` their names. All others keep theirs. */
export function nameReplacements(before: readonly TracedLine[], after: readonly TracedLine[], ids: CharacterIds) {
  if (sumBy([...before, ...after], (line) => line.ids.length) > MAX_CHARACTERS) return;
  const [known, now] = [before, after].map((lines) => new Set(lines.flatMap((line) => line.ids)));

  function rename({ line, from }: Piece, names: readonly number[]) {
    if (names.some((id) => now.has(id))) return;
    for (const [offset, id] of names.entries()) {
      line.ids[from + offset] = id;
      now.add(id);
    }
  }

  for (const [removed, added] of listChanges(before.flatMap(readPieces), after.flatMap(readPieces))) {
    // Who selects a word to replace it often takes the blank behind it along.
    for (const at of [0, -1]) {
      const [old, fresh] = [removed.at(at), added.at(at)];
      if (!old || old.text !== fresh?.text || old.text.trim()) continue;
      rename(fresh, readIds(old));
      for (const pieces of [removed, added]) pieces.splice(at, 1);
    }
    const [old, fresh] = [join(removed), join(added)];
    if (!old || !fresh) continue;
    const [oldIds, freshIds] = [old, fresh].map(readIds);
    const isElsewhere = (id: number) => known.has(id) && !oldIds.includes(id);
    if (oldIds.every((id) => now.has(id)) || freshIds.every((id) => known.has(id)) || freshIds.some(isElsewhere))
      continue;
    rename(
      fresh,
      ids.listIds(`${hashString(JSON.stringify([ids.toRuns(oldIds), fresh.text])).toString(36)}=`, fresh.text.length),
    );
  }
}

type KnownText = { lines: readonly Line[]; runs: readonly OriginRun[] };

/** The runs of a text that has been made from another, with its replacements named. */
export function getNamedRuns(before: KnownText, after: KnownText): OriginRun[] {
  const ids = createCharacterIds();
  const [old, now] = [before, after].map(({ lines, runs }) => ids.trace(lines, runs));
  const start = countShared([old, now]);
  const end = countShared([old, now].map((lines) => lines.slice(start).reverse()));
  nameReplacements(old.slice(start, old.length - end), now.slice(start, now.length - end), ids);
  return ids.toRuns(now.flatMap((line) => line.ids));
}
