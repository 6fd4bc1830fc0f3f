import type { BoardSearchInnerHit } from '../../api/searchApi.ts';
import { fold, matchFolded } from '../../utils/foldText.ts';
import { getQueryRegex, QueryMatchMode } from '../../utils/getQueryRegex.ts';
import { splitByPattern } from '../../utils/splitByMatches.ts';
import { UNSPACED_CHARACTER } from '../../utils/stringUtil.ts';

/** The texts of one element. */
type SearchableContent = BoardSearchInnerHit;

const BREAK_CHARACTERS = new Set(' \n\t,.!?;:()[]{}"\'');

const UNSPACED = new RegExp(UNSPACED_CHARACTER, 'u');

/** How far around a place its word is looked for. A dictionary tells where it begins. */
const WORD_REACH = 30;

/** The gap between two cells of a table, also across empty ones. */
const CELL_GAP = /\t+/g;

const isBreak = (character: string) => BREAK_CHARACTERS.has(character) || UNSPACED.test(character);

function toWordStart(text: string, index: number) {
  if (!UNSPACED.test(text.charAt(index))) return index;
  const offset = Math.max(index - WORD_REACH, 0);
  const words = new Intl.Segmenter(undefined, { granularity: 'word' }).segment(text.slice(offset, index + WORD_REACH));
  return offset + (words.containing(index - offset)?.index ?? 0);
}

function lookForwardForBreakCharacter(text: string, from: number) {
  let index = Math.min(from, text.length);
  while (index < text.length && !isBreak(text.charAt(index))) index += 1;
  return toWordStart(text, index);
}

function lookBackwardForBreakCharacter(text: string, from: number) {
  let index = Math.max(from, 0);
  while (index > 0 && !isBreak(text.charAt(index))) index -= 1;
  return toWordStart(text, index);
}

/** The whole words around the first match. The pattern must be global. */
function highlightTextHits(text: string, pattern: RegExp, before = 15, after = 40) {
  const [match] = matchFolded(text, pattern);
  const matchStart = match?.index ?? 0;
  const start = lookBackwardForBreakCharacter(text, matchStart - before);
  const end = lookForwardForBreakCharacter(text, matchStart + (match?.[0].length ?? 0) + after);
  const excerpt = splitByPattern(text.slice(start, end).trim(), pattern)
    .map((part) => (part.isMatch ? `[hit]${part.text}[/hit]` : part.text))
    .join('')
    .replace(CELL_GAP, ' · ');
  return `${start > 0 ? '...' : ''}${excerpt}${end < text.length ? '...' : ''}`;
}

/** An excerpt of the first matching text of each element. The board's own title is never cut. */
export function prepareInnerHits(boardId: string, records: readonly SearchableContent[], phrase: string) {
  if (!phrase.trim()) return [];
  const pattern = getQueryRegex(phrase, QueryMatchMode.PHRASE, 'gi');

  return records.flatMap(({ _id, elementType, content }): BoardSearchInnerHit[] => {
    const text = content.find((candidate) => fold(candidate).search(pattern) >= 0);
    if (text === undefined) return [];
    const reach = _id === boardId ? Infinity : undefined;
    return [{ _id, elementType, content: [highlightTextHits(text, pattern, reach, reach)] }];
  });
}

/** Plain and matching stretches in turn, beginning with a plain one. */
export const splitExcerpt = (excerpt: string) => excerpt.split(/\[hit\](.*?)\[\/hit\]/s);
