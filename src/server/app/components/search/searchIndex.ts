import { setImmediate as letOthersRun } from 'node:timers/promises';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableTexts } from '#common/table/tableCellFormattingUtils.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementStore.ts';

type IndexStores = Pick<Stores, 'db' | 'elements' | 'comments'>;

/** A board is a match on itself, not on the board that it stands on. */
export type Match = { id: ElementId; elementType: ElementType; boardId: ElementId; time: number };

/** One index serves all users, so numbers and dates stand in it in one form. */
const INDEX_LOCALE = 'en-US';

/** A slice of work ends after this many elements or milliseconds, whichever comes first. */
const SLICE_SIZE = 500;
const SLICE_TIME = 15;

const fold = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase();

function readTexts({ comments }: IndexStores, element: StoredElement) {
  const table = getTableContent(element);
  const shownComments = comments.getOfThread(element._id).filter(({ isDeleted }) => !isDeleted);
  return [
    ...getSearchableTexts(element),
    ...(table ? getTableTexts(table.data, INDEX_LOCALE).flat() : []),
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

/** Answers whether all is done. */
function indexSlice(stores: IndexStores) {
  const { db } = stores;
  const pending = db.all<{ id: ElementId }>('SELECT element_id AS id FROM search_pending LIMIT ?', SLICE_SIZE);
  const deadline = performance.now() + SLICE_TIME;

  return db.transaction(() => {
    for (const { id } of pending) {
      const texts = tryReadTexts(stores, id);
      db.run('INSERT OR REPLACE INTO search_texts VALUES (?, ?, ?)', id, fold(texts.join('\n')), JSON.stringify(texts));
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

/** Goes by row, and a text that is indexed anew moves to the end: it may come twice, but is never missed. */
function* scan({ db }: IndexStores, folded: string) {
  for (let after = 0; ; ) {
    const { last } = db.get<{ last: number | null }>(
      'SELECT max(rowid) AS last FROM (SELECT rowid FROM search_texts WHERE rowid > ? ORDER BY rowid LIMIT ?)',
      ...[after, SLICE_SIZE],
    ) ?? { last: null };
    if (last === null) return;
    yield db.all<Match>(
      `SELECT id, element_type AS elementType, iif(element_type = 'BOARD', id, board_id) AS boardId, changed_at AS time
       FROM search_texts CROSS JOIN elements ON id = element_id
       WHERE search_texts.rowid > ? AND search_texts.rowid <= ? AND instr(folded, ?)
         AND state = 'PRESENT' AND boardId IS NOT NULL`,
      ...[after, last, folded],
    );
    after = last;
  }
}

/** Does the work for each item, and lets others run in between. */
export async function forEachInSlices<Item>(items: Iterable<Item>, work: (item: Item) => void) {
  let deadline = performance.now() + SLICE_TIME;
  for (const item of items) {
    work(item);
    if (performance.now() < deadline) continue;
    await letOthersRun();
    deadline = performance.now() + SLICE_TIME;
  }
}

/** The index holds every user's boards, so `isSearched` tests the rights. */
export async function findMatches(stores: IndexStores, phrase: string, isSearched: (boardId: ElementId) => boolean) {
  const found = new Map<ElementId, Match>();
  await forEachInSlices(scan(stores, fold(phrase)), (matches) => {
    for (const match of matches) if (isSearched(match.boardId)) found.set(match.id, match);
  });
  return [...found.values()];
}

export const getIndexedTexts = ({ db }: IndexStores, id: ElementId): string[] =>
  JSON.parse(db.get<{ texts: string }>('SELECT texts FROM search_texts WHERE element_id = ?', id)?.texts ?? '[]');
