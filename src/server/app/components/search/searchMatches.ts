import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import type { Database } from '../../../database/database.ts';
import { fold } from './searchIndex.ts';

type Query = ReturnType<typeof parseElementQuery>;

/** A board is a match on itself, not on the board that it stands on. */
type Match = { id: ElementId; elementType: ElementType; boardId: ElementId };
type MatchedBoard = { boardId: ElementId; count: number; score: number };

const TITLE_SCORE = 5;

export const getScore = ({ elementType }: Match) => (isBoard(elementType) ? TITLE_SCORE : 1);

/** For a connection that searches. */
export const createMatchesTable = (db: Database) =>
  db.run('CREATE TEMP TABLE matches (id, elementType, boardId, time)');

/**
 * Gathers the matches of all users, for the functions below: a single letter has tens of thousands, and to hand each of
 * them over takes several times longer than to find them. The latest stand last in the index and come first here, where
 * the best are then found soonest.
 */
export function gatherMatches(db: Database, { phrase, types }: Query) {
  db.run('DELETE FROM temp.matches');
  db.run(
    `INSERT INTO temp.matches
     SELECT id, element_type, iif(element_type = 'BOARD', id, board_id) AS boardId, changed_at
     FROM search_texts CROSS JOIN elements ON id = element_id
     WHERE instr(folded, ?1) AND state = 'PRESENT' AND boardId IS NOT NULL
       AND (?2 = '[]' OR element_type IN (SELECT value FROM json_each(?2)))
     ORDER BY search_texts.rowid DESC`,
    ...[fold(phrase), JSON.stringify(types)],
  );
}

/** The caller tests the rights. */
export const getMatchedBoards = (db: Database) =>
  db.all<MatchedBoard>(
    `SELECT boardId, count(*) AS count, sum(iif(elementType = 'BOARD', ${TITLE_SCORE}, 1)) AS score
     FROM temp.matches GROUP BY boardId`,
  );

/** On the given boards: titles first, then the latest change. */
export const getBestMatches = (db: Database, boardIds: ElementId[], limit: number) =>
  db.all<Match>(
    `SELECT id, elementType, boardId FROM temp.matches WHERE boardId IN (SELECT value FROM json_each(?))
     ORDER BY elementType = 'BOARD' DESC, time DESC LIMIT ?`,
    ...[JSON.stringify(boardIds), limit],
  );

/** The same on one board, with their texts. */
export const getBestMatchesOn = (db: Database, boardId: ElementId, limit: number) =>
  db.all<Match & { texts: string }>(
    `SELECT id, elementType, boardId, texts
     FROM (SELECT * FROM temp.matches WHERE boardId = ? ORDER BY elementType = 'BOARD' DESC, time DESC LIMIT ?)
       JOIN search_texts ON element_id = id
     ORDER BY elementType = 'BOARD' DESC, time DESC`,
    ...[boardId, limit],
  );
