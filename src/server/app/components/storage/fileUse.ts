import { STORAGE_PATH } from '#common/files/storedFileUrls.ts';
import type { Database } from '../../../database/database.ts';

const FILE_ADDRESS = new RegExp(`${STORAGE_PATH}/(\\w+)/`, 'g');

/** The tables besides `elements` whose records can hold addresses of stored files. */
const OTHER_TABLES = ['users', 'comments', 'notifications', 'content_reports'];

/** A deleted element counts for as long as a clone shows what it holds. */
const IS_IN_USE = `(state != 'DELETED' OR EXISTS (
  SELECT 1 FROM elements AS clone WHERE clone.link_to = element.id AND clone.state != 'DELETED'))`;

export const getFileIds = (json: string) => [...json.matchAll(FILE_ADDRESS)].flatMap(([, id]) => id ?? []);

/** What any stored record names: a copy of an element names the same files as its original. Reads whole tables. */
export function getNamedFileIds(db: Database, { withDeleted = true } = {}) {
  const queries = [
    `SELECT record FROM elements AS element WHERE instr(record, ?1) ${withDeleted ? '' : `AND ${IS_IN_USE}`}`,
    ...OTHER_TABLES.map((table) => `SELECT record FROM ${table} WHERE instr(record, ?1)`),
  ];
  const rows = db.all<{ record: string }>(queries.join(' UNION ALL '), `${STORAGE_PATH}/`);
  return new Set(rows.flatMap(({ record }) => getFileIds(record)));
}
