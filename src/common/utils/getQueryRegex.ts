import { escapeRegExp } from 'es-toolkit';

export const QueryMatchMode = { PHRASE: 0, WORD: 1 } as const;
export type QueryMatchMode = (typeof QueryMatchMode)[keyof typeof QueryMatchMode];

/** The letters that a plain letter of a query stands for. An accented one stands only for itself. */
const CHARACTER_MAPPINGS: Partial<Record<string, string>> = {
  a: 'AaÀàÁáÂâÃãÄä',
  e: 'EeÈèÉéÊêËë',
  i: 'IiÌìÍíÎîÏï',
  o: 'OoÒòÓóÔôÕõÖö',
  n: 'NnÑñ',
  u: 'UuÙùÚúÛûÜü',
  c: 'CcÇç',
  y: 'YyÝýŸÿ',
};

/** Each letter also matches in a text that holds it decomposed, as the names of files from a Mac do. */
const mapDiacritics = (text: string) =>
  text.replace(/\p{L}/gu, (letter) => {
    const variants = CHARACTER_MAPPINGS[letter.toLowerCase()];
    if (variants) return `[${variants}][\\u0300-\\u036f]*`;
    const decomposed = letter.normalize('NFD');
    return decomposed === letter ? letter : `(?:${letter}|${decomposed})`;
  });

function splitWords(pattern: string, mode: QueryMatchMode): string {
  const words = pattern.trim().split(/ +/);
  return words.length > 1 ? `(?:${words.join(mode === QueryMatchMode.PHRASE ? ' ' : '|')})` : pattern.trim();
}

// The query is composed first: a pasted one may hold a letter and its accent as two characters.
const prepareQuery = (query: string, mode: QueryMatchMode = QueryMatchMode.WORD) =>
  splitWords(mapDiacritics(escapeRegExp(query.normalize('NFC'))), mode);

/** An empty query matches everywhere. */
export const getQueryRegex = (query: string, mode?: QueryMatchMode, flags = 'i') =>
  new RegExp(prepareQuery(query, mode), flags);
