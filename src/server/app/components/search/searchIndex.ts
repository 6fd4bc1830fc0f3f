import { setTimeout as delay } from 'node:timers/promises';
import { getEditorJsonContentLines } from '#common/documentEditor/richContentQueries.ts';
import type { ElementId } from '#common/elements/elementModel.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { getSearchableTexts } from '#common/search/searchableTexts.ts';
import { getTableContent } from '#common/table/tableCellDataPropertyUtils.ts';
import { getTableTexts } from '#common/table/tableCellFormattingUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import type { Database } from '#server/database/database.ts';
import { logFailure } from '../../backgroundWork.ts';
import { createDatabaseThread } from '../../databaseThread.ts';
import type { Stores } from '../../serviceContext.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';

type IndexStores = Pick<Stores, 'db' | 'elements' | 'comments'>;

/** One index serves all users, so numbers and dates stand in it in one form. */
const INDEX_LOCALE = 'en-US';

/** In characters of one element, as many as in a long novel. */
const MAX_TEXT_LENGTH = 2e6;

/** So many elements are stored at once. */
const SLICE_SIZE = 200;
/** In ms. */
const READING_TIME = 100;
const MAX_WAIT = 5 * SECOND;
const INDEXING_PERIOD = 2 * SECOND;

function* readTexts({ comments }: IndexStores, element: StoredElement) {
  const table = getTableContent(element);
  // The cells as shown come before those as typed, because an excerpt shows the first text that matches.
  if (table) for (const cells of getTableTexts(table.data, INDEX_LOCALE)) yield cells.join('\t');
  yield* getSearchableTexts(element);
  for (const { comment, isDeleted } of comments.getOfThread(element._id))
    if (!isDeleted) yield* getEditorJsonContentLines(comment.text);
}

/** Formulas can make a text of any length, which everybody would wait for at each search. */
function readBeginnings(stores: IndexStores, element: StoredElement) {
  const texts: string[] = [];
  let room = MAX_TEXT_LENGTH;
  for (const text of readTexts(stores, element)) {
    if (text) texts.push(text.slice(0, room));
    room -= text.length;
    if (room <= 0) break;
  }
  return texts;
}

/** Content is stored as clients send it: one malformed element must not end everybody's search. */
function tryReadTexts(stores: IndexStores, id: ElementId) {
  const element = stores.elements.get(id);
  try {
    return element ? readBeginnings(stores, element) : [];
  } catch (error) {
    // Without its stack: anybody can store any number of such elements.
    console.warn(`Element ${id} is left out of the search: ${error}`);
    return [];
  }
}

/** Nothing but the id for what cannot be found. */
type IndexEntry = { id: ElementId; values?: (string | number)[] };

/** All that a search asks of an element: to look up each of many thousands elsewhere takes far longer. */
function readEntry(stores: IndexStores, id: ElementId): IndexEntry {
  const row = stores.elements.getRow(id);
  // A board is a match on itself, not on the board that it stands on.
  const boardId = isBoard(row?.elementType) ? id : row?.boardId;
  // Clones are found by the words of their original, also while that lies in the trash, where nobody looks for it.
  const isSeenInClones = row?.state === 'TRASHED' && stores.elements.getCloneBoards(id).length > 0;
  if (!boardId || !(row?.state === 'PRESENT' || isSeenInClones)) return { id };

  const texts = tryReadTexts(stores, id);
  const place = isSeenInClones ? '' : boardId;
  return { id, values: [row.elementType, place, row.changedAt, fold(texts.join('\n')), JSON.stringify(texts)] };
}

/** Reads the elements that were taken up, or the first of them when they take long. */
export function readEntries(stores: IndexStores) {
  const deadline = performance.now() + READING_TIME;
  const entries: IndexEntry[] = [];
  for (const { id } of stores.db.all<{ id: ElementId }>('SELECT element_id AS id FROM search_taken')) {
    entries.push(readEntry(stores, id));
    if (performance.now() > deadline) break;
  }
  return entries;
}

/**
 * Triggers note every written element and comment. Their texts are read in a thread of its own, since it also calculates
 * the tables, and stored in slices.
 */
export function createSearchIndex(db: Database, databasePath: string) {
  const thread = createDatabaseThread<null, IndexEntry[]>(new URL('./index.worker.ts', import.meta.url), databasePath);
  let isClosed = false;
  let catchingUp: Promise<void> | undefined;

  /** What is written from now on is noted anew. Answers whether there is anything to read. */
  const takeUp = () =>
    db.transaction(() => {
      const { count } = db.get<{ count: number }>('SELECT count(*) AS count FROM search_taken') ?? { count: 0 };
      if (count > 0) return true;
      const taken = db.run('INSERT INTO search_taken SELECT element_id FROM search_pending LIMIT ?', SLICE_SIZE);
      db.run('DELETE FROM search_pending WHERE element_id IN search_taken');
      return taken > 0;
    });

  function store({ id, values }: IndexEntry) {
    if (values) {
      db.run(
        `INSERT OR REPLACE INTO search_texts (element_id, element_type, board_id, changed_at, folded, texts)
         VALUES (?, ?, ?, ?, ?, ?)`,
        ...[id, ...values],
      );
    } else db.run('DELETE FROM search_texts WHERE element_id = ?', id);
    db.run('DELETE FROM search_taken WHERE element_id = ?', id);
  }

  async function indexAll() {
    while (!isClosed && takeUp()) {
      const entries = await thread.ask(null);
      if (!isClosed) db.transaction(() => entries.forEach(store));
    }
  }

  function catchUp() {
    catchingUp ??= indexAll()
      .catch((error) => isClosed || logFailure('Texts could not be indexed', error))
      .then(() => {
        catchingUp = undefined;
      });
    return catchingUp;
  }

  return {
    catchUp,

    /** A search finds what was written before it, but does not wait for a backlog. */
    whenCurrent: () => Promise.race([catchUp(), delay(MAX_WAIT, undefined, { ref: false })]),

    /** Keeps the backlog short, so that a search need not wait for it. Answers the function that ends it. */
    keepCurrent() {
      const timer = setInterval(catchUp, INDEXING_PERIOD).unref();
      return () => clearInterval(timer);
    },

    async close() {
      isClosed = true;
      await thread.close();
      await catchingUp;
    },
  };
}
