// A text that does not say where its characters come from has that guessed here, from its words.

import { isEqualJson } from '../../utils/equality.ts';
import { type Match, matchSequences } from '../../utils/matchSequences.ts';
import { findMoves } from './followMoves.ts';
import { nameReplacements } from './nameReplacements.ts';
import { type CharacterIds, getLineText, type TracedLine } from './textOrigin.ts';
import { WORD_PATTERN } from './wordPattern.ts';

const WORD = new RegExp(`(${WORD_PATTERN}|^)(\\s*)`, 'gu');

/** A word or a character, with the blanks behind it. */
type Word = { text: string; blanks: string; line: TracedLine; start: number };

const readWords = (line: TracedLine): Word[] =>
  [...getLineText(line).matchAll(WORD)]
    .filter(([match]) => match)
    .map(({ 1: text, 2: blanks, index }) => ({ text, blanks, line, start: index }));

const ENDS_SENTENCE = /[.!?…。！？]$/u;

const beginsSentence = (words: readonly Word[], index: number) =>
  index === 0 || words[index - 1].line !== words[index].line || ENDS_SENTENCE.test(words[index - 1].text);

/**
 * What came or went between two words that stay can often be cut out in several ways: "call. Now call." in "Now call. Now
 * call." ends with either. Answers how far it has to move to begin a sentence, or else to come first.
 */
function settle(words: readonly Word[], from: number, to: number, room: number): number {
  let shift = 0;
  while (shift < room && words[from - shift - 1].text === words[to - shift - 1].text) {
    if (beginsSentence(words, from - shift)) break;
    shift++;
  }
  return shift;
}

function matchWords(base: readonly Word[], side: readonly Word[]): Match[] {
  const [texts, sideTexts] = [base, side].map((words) => words.map(({ text }) => text));
  const settled: Match[] = [];
  /** How many of the last words lie side by side in both texts. */
  let room = 0;
  for (let [to, sideTo] of [...matchSequences(texts, sideTexts), [base.length, side.length]]) {
    const [from, sideFrom] = (settled.at(-1) ?? [-1, -1]).map((last) => last + 1);
    // A word stays the first one like it: else the full stop of "Wait." could be the last one in "Wait. Call."
    if (to === from && texts[to] === sideTexts[sideFrom]) sideTo = sideFrom;
    if (sideTo === sideFrom && sideTexts[sideTo] === texts[from]) to = from;
    const [removed, added] = [to - from, sideTo - sideFrom];
    if (removed > 0 && added > 0) room = 0;
    else if (removed > 0) room = settle(base, from, to, room);
    else if (added > 0) room = settle(side, sideFrom, sideTo, room);
    if (removed + added > 0)
      for (let index = settled.length - room; index < settled.length; index++)
        settled[index] = [settled[index][0] + removed, settled[index][1] + added];
    settled.push([to, sideTo]);
    room++;
  }
  return settled.slice(0, -1);
}

function adoptWords(base: readonly TracedLine[], side: readonly TracedLine[]) {
  const [words, sideWords] = [base, side].map((lines) => lines.flatMap(readWords));
  for (const [index, sideIndex] of matchWords(words, sideWords)) {
    const [word, own] = [words[index], sideWords[sideIndex]];
    const count = word.text.length + Math.min(word.blanks.length, own.blanks.length);
    for (let at = 0; at < count; at++) own.line.ids[own.start + at] = word.line.ids[word.start + at];
  }
}

/** How many lines two texts have in common, from the first on. */
function countShared(lines: readonly TracedLine[], others: readonly TracedLine[]): number {
  const end = lines.findIndex(({ content }, index) => !isEqualJson(content, others[index]?.content));
  return end < 0 ? lines.length : end;
}

/** Takes the words that a text has in common with the base for the same ones. All others keep their ids. */
export function adoptIds(base: readonly TracedLine[], side: TracedLine[], ids: CharacterIds): TracedLine[] {
  const start = countShared(base, side);
  const end = countShared(base.slice(start).reverse(), side.slice(start).reverse());
  for (let index = 0; index < start; index++) side[index].ids = base[index].ids;
  for (let index = 1; index <= end; index++) side[side.length - index].ids = base[base.length - index].ids;

  const [before, own] = [base, side].map((lines) => lines.slice(start, lines.length - end));
  const moves = findMoves(before, own);
  for (const [index, place] of moves) adoptWords([before[index]], [own[place]]);
  const places = new Set(moves.values());
  adoptWords(
    before.filter((_line, index) => !moves.has(index)),
    own.filter((_line, index) => !places.has(index)),
  );
  nameReplacements(before, own, ids);
  return side;
}
