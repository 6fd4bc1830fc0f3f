const STOP_WORDS = new Set(
  'a an and are as at be but by for from in into is it its my of on or our that the their this to with your'.split(' '),
);

export const isStopWord = (word: string) => STOP_WORDS.has(word.toLowerCase());
