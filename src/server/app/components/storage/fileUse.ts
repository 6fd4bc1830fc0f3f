import { STORAGE_PATH } from '#common/files/storedFileUrls.ts';
import type { Database } from '#server/database/database.ts';
import { createDatabaseThread } from '../../databaseThread.ts';
import type { ElementStore } from '../elementStore/elementStore.ts';

const FILE_ADDRESS = new RegExp(`${STORAGE_PATH}/(\\w+)/`, 'g');

/** The tables besides `elements` whose records can hold addresses of stored files. */
const OTHER_TABLES = ['users', 'comments', 'notifications', 'content_reports'];

/** A deleted element counts for as long as a clone shows what it holds. */
const IS_IN_USE = `(state != 'DELETED' OR EXISTS (
  SELECT 1 FROM elements AS clone WHERE clone.link_to = element.id AND clone.state != 'DELETED'))`;

export const getFileIds = (json: string) => [...json.matchAll(FILE_ADDRESS)].flatMap(([, id]) => id ?? []);

export type FileUseOrder = { withDeleted: boolean };

/**
 * Which of the stored files any record names: a copy of an element names the same files as its original. Reads whole tables,
 * one record at a time.
 */
export function readNamedFileIds(db: Database, { withDeleted }: FileUseOrder) {
  const storedIds = new Set(
    db.all<{ id: string }>('SELECT /* goes through all */ id FROM stored_files').map(({ id }) => id),
  );
  const queries = [
    `SELECT record FROM elements AS element WHERE instr(record, ?1) ${withDeleted ? '' : `AND ${IS_IN_USE}`}`,
    ...OTHER_TABLES.map((table) => `SELECT record FROM ${table} WHERE instr(record, ?1)`),
  ];
  const named = new Set<string>();
  for (const { record } of db.iterate<{ record: string }>(queries.join(' UNION ALL '), `${STORAGE_PATH}/`))
    for (const [, id = ''] of record.matchAll(FILE_ADDRESS)) if (storedIds.has(id)) named.add(id);
  return named;
}

type Context = { db: Database; elements: ElementStore };

/**
 * Has the tables read in a thread, and does the work with the answer and with the files that have been saved in elements
 * meanwhile, until the work is done.
 */
export async function withFileUse<Order, Answer, Result>(
  { db, elements }: Context,
  order: Order,
  work: (answer: Answer, savedIds: ReadonlySet<string>) => Result | Promise<Result>,
) {
  const path = db.get<{ file: string }>('SELECT file FROM pragma_database_list')?.file ?? '';
  const thread = createDatabaseThread<Order, Answer>(new URL('./fileUse.worker.ts', import.meta.url), path);
  const savedIds = new Set<string>();
  const stopListening = elements.onSave(({ content }) => {
    for (const id of getFileIds(JSON.stringify(content ?? null))) savedIds.add(id);
  });
  try {
    return await work(await thread.ask(order), savedIds);
  } finally {
    stopListening();
    void thread.close();
  }
}

/** Nothing else can come in between before the work is done. */
export const withNamedFiles = <Result>(
  context: Context,
  order: FileUseOrder,
  work: (named: ReadonlySet<string>) => Result,
) =>
  withFileUse<FileUseOrder, Set<string>, Result>(context, order, (named, savedIds) => {
    for (const id of savedIds) named.add(id);
    return work(named);
  });
