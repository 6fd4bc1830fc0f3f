/*
 * Checks that `followMoves` stays fast on large texts and still carries the moves over: one text
 * reorders the lower half of the lines while the other splits the upper half.
 */
import { range } from 'es-toolkit';
import { expect, it } from 'vitest';
import { followMoves } from './followMoves.ts';
import type { TracedLine } from './textOrigin.ts';

const LENGTH = 3;

/**
 * The second half shares one of its two words with the whole line, just enough to be noticed as a
 * split.
 */
function createLine(index: number, half?: 'first' | 'second'): TracedLine {
  const ids = range(index * LENGTH, (index + 1) * LENGTH);
  const text = half === 'second' ? `b${index} c${index}` : `a${index} b${index}`;
  const attrs = half === 'second' ? {} : { key: `${index}` };
  return { path: [{ type: 'paragraph', attrs }], content: [{ type: 'text', text }], ids: half ? ids.slice(1) : ids };
}

it('takes no time that grows with the square of a text, in which one has moved lines and another has split them', () => {
  const [upper, lower] = [range(30_000), range(30_000, 60_000)];
  const moved = [...lower.filter((index) => index % 2), ...lower.filter((index) => !(index % 2))];
  const texts = {
    base: [...upper, ...lower].map((index) => createLine(index)),
    mover: [...upper, ...moved].map((index) => createLine(index)),
    other: [
      ...upper.flatMap((index) => [createLine(index, 'first'), createLine(index, 'second')]),
      ...lower.map((index) => createLine(index)),
    ],
  };
  const start = process.cpuUsage();
  const { other } = followMoves(texts);
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(8000);
  // The even indexes were moved last, so 59998 ends this text only if it took the mover's order.
  expect(other.at(-1)?.path[0]?.attrs?.key).toBe('59998');
});
