/*
 * Searches one kind of text in the elements of a named user and returns the matches together with
 * what lies above each. The rows are walked in one pass that stops at the result limit. The pass
 * pauses whenever a portion of time is used up, because parsing many rows in one go would hold up
 * all other requests of the process. The access is logged before the first row is read.
 */
import { setImmediate as letOthersRun } from 'node:timers/promises';
import {
  ADMIN_SEARCH_CONTENT_TYPES,
  MAX_CONTENT_SEARCH_RESULTS,
  type UserContentSearchResult,
} from '#common/api/adminApi.ts';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { getCaption, getTextContent, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { readText } from '../../http/input.ts';
import type { UserCall } from '../../http/route.ts';
import { oneOf } from '../../parsers.ts';
import { parseElement, type StoredElement } from '../elementStore/elementRows.ts';
import { logAccess } from './accessLog.ts';
import { getPath, toAdminElements } from './elementInspection.ts';
import { requireNamedUser } from './staffRoute.ts';

/** In ms. */
const PORTION_TIME = 30;

const TEXT_READERS = {
  [ADMIN_SEARCH_CONTENT_TYPES.TITLES]: getTitle,
  [ADMIN_SEARCH_CONTENT_TYPES.TEXT_CONTENT]: getTextContent,
  [ADMIN_SEARCH_CONTENT_TYPES.CAPTION_CONTENT]: getCaption,
};

/** Finds what is trashed or deleted too: that is what people ask staff about. */
export async function searchUserContent(call: UserCall): Promise<UserContentSearchResult> {
  const { elements, query } = call;
  const userId = requireNamedUser(call)._id;
  const read = TEXT_READERS[oneOf(Object.values(ADMIN_SEARCH_CONTENT_TYPES))(query.contentType)];
  const phrase = fold(readText(query, 'query')?.trim() ?? '');
  const elementType = readText(query, 'elementType');
  logAccess(call, userId);

  // Both sides are folded, so the phrase and the text are compared in the same form. The phrase
  // has to lie within a single line.
  const isMatch = (element: StoredElement) =>
    getEditorJsonContentLines(read(element)).some((line) => line !== '' && fold(line).includes(phrase));
  // Each path starts with the found element itself, which is why the ancestor ids below are taken
  // from the second entry on.
  const found: { id: ElementId; path: StoredElement[] }[] = [];
  let deadline = performance.now() + PORTION_TIME;
  for (const row of elements.getRowsOfUser(userId)) {
    if (found.length >= MAX_CONTENT_SEARCH_RESULTS) break;
    // The type and the right to read are checked on the bare row, so only rows that pass are
    // parsed.
    const isSearched = (!elementType || row.elementType === elementType) && elements.isReadable(row.id);
    if (isSearched && isMatch(parseElement(row))) found.push({ id: row.id, path: getPath(elements, row.id) });
    // The clock is checked after each row, matching or not, so a long stretch without matches
    // pauses too. The new deadline is set after the pause, so time spent on other work does not
    // count.
    if (performance.now() < deadline) continue;
    await letOthersRun();
    deadline = performance.now() + PORTION_TIME;
  }

  return {
    searchResults: found.map(({ id }) => id),
    elements: toAdminElements(
      call,
      found.flatMap(({ path }) => path),
    ),
    ancestorIdsMap: Object.fromEntries(found.map(({ id, path }) => [id, path.slice(1).map(({ _id }) => _id)])),
  };
}
