import { uniq } from 'es-toolkit';
import type { Reaction } from '#common/reactions/reactionModel.ts';
import type { Stores } from '#server/app/serviceContext.ts';

/** An element or a comment, as it is stored: what is written there, and where it lies. */
export type Piece = {
  id: string;
  type: string;
  /** Of a comment, its thread. */
  parentId?: string;
  section?: string;
  thrownAwayBy?: string;
  /** What a synced copy shows. */
  originalId?: string;
  acl: Readonly<Record<string, number>>;
  words: readonly string[];
  /** Each by the person and the emoji. */
  reactions: readonly string[];
};

export type Pieces = ReadonlyMap<string, Piece>;

/** Each stands in one sentence only, and says by whom it was written. */
export const makeWord = (name: string, seed: number, count: number) => `${name}says${seed}n${count}`;
export const findWords = (text: string) => uniq(text.match(/(?:ann|bob|cy)says\d+n\d+/g) ?? []);

const listReactions = ({ reactions }: { reactions?: Reaction[] | null } = {}) =>
  (reactions ?? []).map(({ userId, emojiCode }) => `${userId} ${emojiCode}`);

function readElement(record: string, parentId: string | null): Piece {
  const { _id: id, elementType: type, location, content = {}, acl = {} } = JSON.parse(record);
  return {
    ...{ id, type, acl, section: location?.section, thrownAwayBy: location?.position?.addedBy },
    parentId: parentId ?? undefined,
    originalId: type === 'CLONE' ? content.linkTo : undefined,
    words: findWords(JSON.stringify(content)),
    reactions: listReactions(content),
  };
}

/** Answers what reads all that has been stored since then. */
export function createPieceReader({ db }: Stores) {
  const getLastRow = (table: string) =>
    db.get<{ last: number | null }>(`SELECT max(rowid) AS last FROM ${table}`)?.last ?? 0;
  const [lastElement, lastComment] = [getLastRow('elements'), getLastRow('comments')];

  return (): Pieces => {
    const elements = db.all<{ record: string; parentId: string | null }>(
      'SELECT record, parent_id AS parentId FROM elements WHERE rowid > ? ORDER BY rowid',
      lastElement,
    );
    const comments = db.all<{ id: string; threadId: string; deleted: number; record: string }>(
      'SELECT id, thread_id AS threadId, deleted, record FROM comments WHERE rowid > ? ORDER BY rowid',
      lastComment,
    );
    const pieces = [
      ...elements.map(({ record, parentId }) => readElement(record, parentId)),
      ...comments.map(({ id, threadId, deleted, record }): Piece => {
        const section = deleted ? 'DELETED' : 'ATTACHED';
        const reactions = listReactions(JSON.parse(record).content);
        return { id, type: 'COMMENT', parentId: threadId, section, acl: {}, words: findWords(record), reactions };
      }),
    ];
    return new Map(pieces.map((piece) => [piece.id, piece]));
  };
}
