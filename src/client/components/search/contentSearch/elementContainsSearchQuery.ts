import type { ElementLike } from '#common/elements/elementModel.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';

/** A match never runs across two paragraphs. Pass a clone as it is drawn, with its original's type and content. */
export const elementContainsSearchQuery =
  ({ queryRegEx }: { queryRegEx: RegExp }) =>
  (element: ElementLike) =>
    getSearchableTexts(element).some((line) => queryRegEx.test(line));
