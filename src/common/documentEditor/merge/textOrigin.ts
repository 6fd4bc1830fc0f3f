// A text can say where each of its characters comes from. Two rewritings of one text are then laid over each other
// without a guess at which of two equal phrases somebody has removed.

import { isPlainObject, sortBy, sumBy } from 'es-toolkit';
import { hashString } from '../../utils/hashString.ts';
import type { JsonContent, JsonNode } from '../jsonContent.ts';
import { type Line, toLines } from './textLines.ts';

/** Characters that were written in one go: what names that writing, the first of them, and how many. */
export type OriginRun = [writing: string, start: number, length: number];

/**
 * Covers what stands in the lines, in reading order. `root` names the text from which it goes on; two texts with
 * different ones cannot be compared. Where `sum` is not that of the text, the text was changed without its origin.
 */
export type TextOrigin = { root: string; sum: string; runs: OriginRun[] };

/** What is no text within a line counts as one character. */
const LEAF = '\ufffc';

export const countCharacters = ({ text }: JsonNode) => text?.length ?? 1;

export const getLineText = ({ content }: Pick<Line, 'content'>) => content.map(({ text = LEAF }) => text).join('');

const getSum = (lines: readonly Line[]) => hashString(lines.map(getLineText).join('\n')).toString(36);

const isRun = (run: unknown): run is OriginRun =>
  Array.isArray(run) &&
  typeof run[0] === 'string' &&
  Number.isInteger(run[1]) &&
  run[1] >= 0 &&
  Number.isInteger(run[2]) &&
  run[2] > 0;

/** Whether these are the runs of a text with so many characters. Each character stands there once. */
function areRuns(runs: unknown, characterCount: number): runs is OriginRun[] {
  if (!Array.isArray(runs) || !runs.every(isRun) || sumBy(runs, ([, , length]) => length) !== characterCount)
    return false;
  const sorted = sortBy(runs, [([writing]) => writing, ([, start]) => start]);
  return sorted.every(([writing, start, length], index) => {
    const next = sorted[index + 1];
    return next?.[0] !== writing || next[1] >= start + length;
  });
}

const countAll = (nodes: readonly JsonNode[]) => sumBy(nodes, countCharacters);

const countCharactersOf = (lines: readonly Line[]) => sumBy(lines, ({ content }) => countAll(content));

/** The runs of a text that counts as written in one go. */
export function createOwnRuns(lines: readonly Line[], mark = ''): OriginRun[] {
  const characterCount = countCharactersOf(lines);
  return characterCount > 0 ? [[getSum(lines) + mark, 0, characterCount]] : [];
}

/** A text that says nothing true of where its characters come from is its own origin. */
export function readOrigin({ origin }: Pick<JsonContent, 'origin'>, lines: readonly Line[]): TextOrigin {
  const sum = getSum(lines);
  const isTold = isPlainObject(origin) && origin.sum === sum && typeof origin.root === 'string';
  if (isTold && areRuns(origin.runs, countCharactersOf(lines))) return origin;
  return { root: sum, sum, runs: createOwnRuns(lines) };
}

/** More runs would cost more than they are worth: the text is then its own origin again. */
const MAX_RUNS = 3000;

export function withOrigin({ origin: _, ...text }: JsonContent, root: string, runs: OriginRun[]): JsonContent {
  if (runs.length > MAX_RUNS) return text;
  return { ...text, origin: { root, sum: getSum(toLines(text.content)), runs } };
}

/** A line that knows of each of its characters where it comes from, as a number: equal ones are the same character. */
export type TracedLine = Line & { ids: number[] };

/** Each writing has room for more characters than any text has. */
const WRITING_SIZE = 2 ** 32;

/** The numbers count within one merge only. */
export function createCharacterIds() {
  const writings: string[] = [];
  const numbers = new Map<string, number>();

  function getFirstId(writing: string) {
    let number = numbers.get(writing);
    if (number === undefined) {
      number = writings.push(writing) - 1;
      numbers.set(writing, number);
    }
    return number * WRITING_SIZE;
  }

  return {
    trace(lines: readonly Line[], runs: readonly OriginRun[]): TracedLine[] {
      let [index, used] = [0, 0];
      return lines.map((line) => {
        const ids: number[] = [];
        let left = countAll(line.content);
        while (left > 0) {
          const [writing, start, length] = runs[index];
          const count = Math.min(left, length - used);
          const first = getFirstId(writing) + start + used;
          for (let offset = 0; offset < count; offset++) ids.push(first + offset);
          left -= count;
          used += count;
          if (used === length) [index, used] = [index + 1, 0];
        }
        return { ...line, ids };
      });
    },
    toRuns(ids: readonly number[]): OriginRun[] {
      const runs: OriginRun[] = [];
      let next = Number.NaN;
      for (const id of ids) {
        if (id === next) runs[runs.length - 1][2]++;
        else runs.push([writings[Math.floor(id / WRITING_SIZE)], id % WRITING_SIZE, 1]);
        next = id + 1;
      }
      return runs;
    },
    listIds(writing: string, count: number): number[] {
      const first = getFirstId(writing);
      return Array.from({ length: count }, (_, offset) => first + offset);
    },
    /** The id of a blank that the merge puts before a character: the same in every process, and not given yet. */
    createBlankId(next: number, taken: ReadonlySet<number>) {
      let writing = writings[Math.floor(next / WRITING_SIZE)];
      let id: number;
      do {
        writing += "'";
        id = getFirstId(writing) + (next % WRITING_SIZE);
      } while (taken.has(id));
      return id;
    },
  };
}

export type CharacterIds = ReturnType<typeof createCharacterIds>;
