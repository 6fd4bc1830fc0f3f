/** More than any letter has. */
const MANY_MARKS = /(\p{M}{30})\p{M}+/gu;

/** For texts of any origin: accents in a row are put into their order, which would take hours for a million of them. */
export const normalizeText = (text: string, form: 'NFC' | 'NFD' | 'NFKC' | 'NFKD') =>
  text.replace(MANY_MARKS, '$1').normalize(form);
