/** In characters. */
const LONG = 500;

/**
 * The class for a text, or its markup. A browser that may have to break a line between any two letters takes seconds for
 * 10,000 of them, and four times as long for twice as many, if the font moves them closer together, as in "WWW". The
 * class has it leave them where they are.
 */
export const getKerningClass = (text: string, gaps = /[\s<]/) =>
  text.length > LONG && text.split(gaps).some((word) => word.length > LONG) ? 'unkerned' : undefined;
