import { sumBy, uniq } from 'es-toolkit';
import { isStopWord } from '#common/utils/stopWords.ts';
import { type CatalogueIcon, toWords } from './iconCatalogue.ts';

const MAX_SEARCH_WORDS = 12;
/** In a title, a shorter word is no beginning of another: "May" has nothing to do with mayonnaise. */
const MIN_TITLE_BEGINNING = 4;
/** Every title stands for a board, so this word in it says nothing about circuit boards and chess boards. */
const BOARD_WORD = /^boards?$/;

/** A whole word counts more than its beginning, and the name more than a search term. */
function scoreWord({ nameWords, keywords }: CatalogueIcon, word: string, minBeginning: number) {
  const isWord = (other: string) => other === word || `${other}s` === word;
  const beginsWithWord = (other: string) => word.length >= minBeginning && other.startsWith(word);

  if (nameWords.some(isWord)) return 4 + 4 / nameWords.length;
  if (keywords.some(isWord)) return 3;
  if (nameWords.some(beginsWithWord)) return 2;
  return keywords.some(beginsWithWord) ? 1 : 0;
}

/** Best first. One matching word is enough, since the search can be a board's whole title. */
export function searchIcons(icons: CatalogueIcon[], search: string, isTitle = false): CatalogueIcon[] {
  const minBeginning = isTitle ? MIN_TITLE_BEGINNING : 1;
  const allWords = uniq(toWords(search)).slice(0, MAX_SEARCH_WORDS);
  const words =
    allWords.length > 1
      ? allWords.filter((word) => !isStopWord(word) && !(isTitle && BOARD_WORD.test(word)))
      : allWords;

  return icons
    .map((icon) => ({ icon, score: sumBy(words, (word) => scoreWord(icon, word, minBeginning)) }))
    .filter(({ score }) => score > 0)
    .sort((first, second) => second.score - first.score || first.icon.id.length - second.icon.id.length)
    .map(({ icon }) => icon);
}
