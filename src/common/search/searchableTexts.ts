import { getEditorJsonContentLines } from '../documentEditor/richContentQueries.ts';
import type { ElementLike } from '../elements/elementModel.ts';
import { getElementTypeDefinition } from '../elements/elementRegistry.ts';
import { getElementType } from '../elements/utils/elementPropertyUtils.ts';

/** One text for each paragraph. In a table these are the cells as typed, without formulas. */
export function getSearchableTexts(element: ElementLike): string[] {
  const readers = getElementTypeDefinition(getElementType(element))?.searchedTexts ?? [];
  return readers.flatMap((read) => getEditorJsonContentLines(read(element)));
}
