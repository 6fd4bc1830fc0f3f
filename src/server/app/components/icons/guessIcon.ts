import { difference } from 'es-toolkit';
import { isStopWord } from '#common/utils/stopWords.ts';
import { type CatalogueIcon, toWords } from './iconCatalogue.ts';
import { AMBIGUOUS_NAMES } from './titleTerms.ts';

const MAX_TERM_WORDS = 3;

/** The same for one and many. */
const toStem = (word: string) =>
  word
    .replace(/(ch|sh|ss|x)es$/, '$1')
    .replace(/([^s])s$/, '$1')
    .replace(/(ie|y)$/, 'i');

const toStems = (text: string) => toWords(text).map(toStem).join(' ');

/** What a title can say, and the icon for it: the terms that people have chosen, and names of a single word. */
function getIconsByStems(icons: CatalogueIcon[]) {
  const chosen = icons.flatMap((icon) =>
    difference(icon.terms, icon.tags).map((term) => [toStems(term), icon] as const),
  );
  const named = icons
    .filter(({ id, nameWords }) => nameWords.length === 1 && !AMBIGUOUS_NAMES.has(id))
    .map((icon) => [toStems(icon.id), icon] as const);
  // Of several with one stem the first counts, such as "house" before "houses".
  return new Map([...chosen, ...named].toReversed());
}

/** Parts a title at its small words: "Questions for the architect" is about questions. */
function getPhrases(title: string) {
  const phrases: string[][] = [[]];
  for (const word of toWords(title)) {
    if (isStopWord(word)) phrases.push([]);
    else phrases.at(-1)?.push(toStem(word));
  }
  return phrases;
}

/** The icon that is meant by a board's title, if any. In each phrase the last word counts most: a guest bath is a bath. */
export function guessIcon(icons: CatalogueIcon[], title: string) {
  const iconsByStems = getIconsByStems(icons);
  for (const phrase of getPhrases(title)) {
    for (let end = phrase.length; end > 0; end--) {
      for (let start = Math.max(0, end - MAX_TERM_WORDS); start < end; start++) {
        const icon = iconsByStems.get(phrase.slice(start, end).join(' '));
        if (icon) return icon;
      }
    }
  }
  return undefined;
}
