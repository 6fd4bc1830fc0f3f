import { getEditorJsonContentLines } from '../documentEditor/richContentQueries.ts';
import { readOwnWords } from '../elements/elementContentQueries.ts';
import type { ElementLike } from '../elements/elementModel.ts';
import { getElementTypeDefinition } from '../elements/elementRegistry.ts';
import { getContentField, getElementType } from '../elements/utils/elementPropertyUtils.ts';
import { isImage } from '../elements/utils/elementTypeUtils.ts';

/** One text for each paragraph. In a table these are the cells as typed, without formulas. */
export function getElementTexts(element: ElementLike): string[] {
  const readers = getElementTypeDefinition(getElementType(element))?.searchedTexts ?? [];
  return [...readers.map((read) => read(element)), ...readOwnWords(element)].flatMap(getEditorJsonContentLines);
}

/** A picture is also found by its file's name, though nobody has written that on the board. */
export const getSearchableTexts = (element: ElementLike) => [
  ...getElementTexts(element),
  ...getEditorJsonContentLines(isImage(element) && getContentField(element, 'uploadFilename')),
];
