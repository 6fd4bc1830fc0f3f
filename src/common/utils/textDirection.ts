const FROM_RIGHT = String.raw`[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}]\p{M}*`;
const FROM_LEFT = String.raw`(?!${FROM_RIGHT})\p{L}\p{M}*`;

const STARTS_FROM_RIGHT = new RegExp(String.raw`^\P{L}*${FROM_RIGHT}`, 'u');

/** The first letter gives a paragraph its direction. */
export const startsFromRight = (text: string) => STARTS_FROM_RIGHT.test(text);

/** Letters that run against their paragraph, from the first to the last, with what stands between them. */
const AGAINST_LEFT = new RegExp(`(${FROM_RIGHT}(?:(?:(?!${FROM_LEFT}).)*${FROM_RIGHT})?)`, 'su');
const AGAINST_RIGHT = new RegExp(String.raw`(${FROM_LEFT}(?:(?:(?!${FROM_RIGHT}).)*(?:${FROM_LEFT}|\p{N}))?)`, 'su');

/** Cuts a text where its direction changes. Blanks and punctuation at the ends go with the paragraph. */
export const splitByDirection = (text: string, isParagraphFromRight: boolean) =>
  text
    .split(isParagraphFromRight ? AGAINST_RIGHT : AGAINST_LEFT)
    .map((piece, index) => ({ piece, isFromRight: isParagraphFromRight === (index % 2 === 0) }))
    .filter(({ piece }) => piece);
