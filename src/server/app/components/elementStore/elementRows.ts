import { BoardSection } from '#common/boards/boardConstants.ts';
import type { ElementId, QVElement } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import type { Database } from '#server/database/database.ts';
import { getWeight } from './recordWeight.ts';

export type StoredElement = Omit<QVElement, 'id' | '_id' | 'temp'> & { _id: ElementId };

/**
 * The state on the element's own board: what lies in a trashed column is trashed, what lies on a trashed board is not.
 */
export type ElementState = 'PRESENT' | 'TRASHED' | 'DELETED';

export type ElementRow = {
  id: ElementId;
  elementType: ElementType;
  /** The nearest board above the element; for a board the one that it stands on. */
  boardId: ElementId | null;
  state: ElementState;
  linkTo: ElementId | null;
  changedAt: number;
  /** In bytes, that of a record which is read only when somebody asks for it. */
  length?: number;
  /** The record as JSON text: large boards are answered without being parsed. */
  json: string;
};

/** In bytes. Longer records are read one by one: all of a board, or of a trash, would fill the memory. */
const LONG_RECORD = 100_000;

export const COLUMNS = `id, element_type AS elementType, board_id AS boardId, state, link_to AS linkTo,
  changed_at AS changedAt`;
/** Answers the length in place of a long record. */
export const SELECT_ROWS = `SELECT ${COLUMNS}, iif(octet_length(record) <= ${LONG_RECORD}, record, octet_length(record)) AS json
  FROM readable_elements`;

export const parseElement = (row: ElementRow): StoredElement => JSON.parse(row.json);

export const isDeleted = (element: StoredElement) => element.location?.section === BoardSection.DELETED;

export type ElementRows = ReturnType<typeof createElementRows>;

/** Reads the rows of the table `elements`. */
export function createElementRows(db: Database) {
  let readLength = 0;

  function getJson(id: ElementId) {
    const json = db.get<Pick<ElementRow, 'json'>>('SELECT record AS json FROM elements WHERE id = ?', id)?.json;
    if (json) readLength += getWeight(json);
    return json;
  }

  /** The record is read when somebody asks for it: that of a large table takes longer than all else about an edit. */
  const rowWithLateJson = {
    id: '',
    get json() {
      return getJson(this.id) ?? 'null';
    },
  };

  const withLateJson = (row: Omit<ElementRow, 'json'>): ElementRow =>
    Object.assign(Object.create(rowWithLateJson), row);

  function getRow(id: ElementId): ElementRow | undefined {
    const row = db.get<Omit<ElementRow, 'json'>>(
      `SELECT ${COLUMNS}, octet_length(record) AS length FROM elements WHERE id = ?`,
      id,
    );
    return row && withLateJson(row);
  }

  const getRows = (sql: string, ...values: (string | number)[]) =>
    db.all<Omit<ElementRow, 'json'> & { json: string | number }>(sql, ...values).map((found) => {
      if (typeof found.json === 'string') return found as ElementRow;
      const { json: length, ...row } = found;
      return withLateJson({ ...row, length });
    });

  return {
    getJson,
    getRow,
    getRows,
    withLateJson,
    /** How many characters have been read one element at a time since the service has started. */
    getReadLength: () => readLength,
  };
}
