import { expect, it } from 'vitest';
import { splitByMatches, splitByWordStarts } from './splitByMatches.ts';

const getMarked = (parts: ReturnType<typeof splitByMatches>) =>
  parts.filter(({ isMatch }) => isMatch).map(({ text }) => text);

it('marks a phrase anywhere, and the words of a name only where one begins', () => {
  expect(getMarked(splitByMatches('Evan Anders Leé', 'an'))).toEqual(['an', 'An']);
  expect(getMarked(splitByWordStarts('Evan Anders Leé', 'lee an'))).toEqual(['An', 'Leé']);
  expect(getMarked(splitByWordStarts('Evan Anders Leé', ' '))).toEqual([]);
});
