import { truncate } from '#common/utils/stringUtil.ts';

const MAX_NAME_LENGTH = 40;

/** The first words in an element, as a notice names it. */
export const quoteWords = (words: string) => `"${truncate(words.trim(), MAX_NAME_LENGTH)}"`;
