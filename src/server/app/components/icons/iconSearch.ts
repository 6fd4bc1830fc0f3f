/*
 * Ranks icons by the words of a search: each word is scored against an icon's name and keywords,
 * and the sum decides.
 */
import { sumBy, uniq } from 'es-toolkit';
import { isStopWord } from '#common/utils/stopWords.ts';
import { type CatalogueIcon, toWords } from './iconCatalogue.ts';

const MAX_SEARCH_WORDS = 12;

/** A whole word counts more than its beginning, and the name more than a search term. */
function scoreWord({ nameWords, keywords }: CatalogueIcon, word: string) {
  // A plural is understood only in the search: "cats" is the word "cat", but not the reverse.
  const isWord = (other: string) => other === word || `${other}s` === word;
  const beginsWithWord = (other: string) => other.startsWith(word);

  // A name of one word gives 8 and one of two words 6, so this stays above the 3 of a keyword.
  if (nameWords.some(isWord)) return 4 + 4 / nameWords.length;
  if (keywords.some(isWord)) return 3;
  if (nameWords.some(beginsWithWord)) return 2;
  return keywords.some(beginsWithWord) ? 1 : 0;
}

/** Best first. One matching word is enough. */
export function searchIcons(icons: CatalogueIcon[], search: string): CatalogueIcon[] {
  const allWords = uniq(toWords(search)).slice(0, MAX_SEARCH_WORDS);
  // A stop word is kept if it is all there is.
  const words = allWords.length > 1 ? allWords.filter((word) => !isStopWord(word)) : allWords;

  return icons
    .map((icon) => ({ icon, score: sumBy(words, (word) => scoreWord(icon, word)) }))
    .filter(({ score }) => score > 0)
    .sort((first, second) => second.score - first.score || first.icon.id.length - second.icon.id.length)
    .map(({ icon }) => icon);
}
