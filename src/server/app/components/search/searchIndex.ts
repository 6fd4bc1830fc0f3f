import { setImmediate as letOthersRun } from 'node:timers/promises';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableTexts } from '#common/table/tableCellFormattingUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { attempt, repeat } from '../../backgroundWork.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementStore.ts';

type IndexStores = Pick<Stores, 'db' | 'elements' | 'comments'>;

/** One index serves all users, so numbers and dates stand in it in one form. */
const INDEX_LOCALE = 'en-US';

/** A slice of work ends after this many elements or milliseconds, whichever comes first. */
const SLICE_SIZE = 500;
const SLICE_TIME = 5;
const INDEXING_PERIOD = 2 * SECOND;
const FAILURE = 'Texts could not be indexed';

function readTexts({ comments }: IndexStores, element: StoredElement) {
  const table = getTableContent(element);
  const shownComments = comments.getOfThread(element._id).filter(({ isDeleted }) => !isDeleted);
  return [
    // The cells as shown come before those as typed, because an excerpt shows the first text that matches.
    ...(table ? getTableTexts(table.data, INDEX_LOCALE).map((cells) => cells.join('\t')) : []),
    ...getSearchableTexts(element),
    ...shownComments.flatMap(({ comment }) => getEditorJsonContentLines(comment.text)),
  ].filter(Boolean);
}

/** Content is stored as clients send it: one malformed element must not end everybody's search. */
function tryReadTexts(stores: IndexStores, id: ElementId) {
  const element = stores.elements.get(id);
  try {
    return element ? readTexts(stores, element) : [];
  } catch (error) {
    console.warn(`Element ${id} is left out of the search.`, error);
    return [];
  }
}

/** Stores all that a search asks of an element: to look up each of many thousands elsewhere takes far longer. */
function indexElement(stores: IndexStores, id: ElementId) {
  const { db, elements } = stores;
  const row = elements.getRow(id);
  // A board is a match on itself, not on the board that it stands on.
  const boardId = isBoard(row?.elementType) ? id : row?.boardId;
  if (row?.state !== 'PRESENT' || !boardId) return void db.run('DELETE FROM search_texts WHERE element_id = ?', id);

  const texts = tryReadTexts(stores, id);
  db.run(
    `INSERT OR REPLACE INTO search_texts (element_id, element_type, board_id, changed_at, folded, texts)
     VALUES (?, ?, ?, ?, ?, ?)`,
    ...[id, row.elementType, boardId, row.changedAt, fold(texts.join('\n')), JSON.stringify(texts)],
  );
}

/** Answers whether all is done. */
function indexSlice(stores: IndexStores) {
  const { db } = stores;
  const pending = db.all<{ id: ElementId }>('SELECT element_id AS id FROM search_pending LIMIT ?', SLICE_SIZE);
  const deadline = performance.now() + SLICE_TIME;

  return db.transaction(() => {
    for (const { id } of pending) {
      indexElement(stores, id);
      db.run('DELETE FROM search_pending WHERE element_id = ?', id);
      if (performance.now() > deadline) return false;
    }
    return pending.length < SLICE_SIZE;
  });
}

/**
 * Triggers note every written element and comment. Their texts are read before a search, so that typing pays nothing
 * for it, and in slices, so that a long backlog holds up only those who search.
 */
export async function catchUpIndex(stores: IndexStores) {
  while (!indexSlice(stores)) await letOthersRun();
}

/** Keeps the backlog short, so that a search need not wait for it. Answers the function that ends it. */
export function startIndexing(stores: IndexStores) {
  let isStopped = false;
  let isBusy = false;

  async function catchUp() {
    if (isBusy) return;
    isBusy = true;
    while (!isStopped && attempt(FAILURE, () => indexSlice(stores)) === false) await letOthersRun();
    isBusy = false;
  }

  const stop = repeat(FAILURE, INDEXING_PERIOD, () => void catchUp());
  return () => {
    isStopped = true;
    stop();
  };
}
