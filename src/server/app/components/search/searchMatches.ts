import type { ElementId } from '#common/elements/elementModel.ts';
import type { ElementType } from '#common/elements/elementTypes.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import type { parseElementQuery } from '#common/search/tokenizeQuery.ts';
import { fold } from '#common/utils/foldText.ts';
import type { Database } from '#server/database/database.ts';

export type Query = ReturnType<typeof parseElementQuery>;

/** A board is a match on itself. */
type Match = { id: ElementId; elementType: ElementType; boardId: ElementId };
type MatchedBoard = { boardId: ElementId; count: number; score: number };

const TITLE_SCORE = 5;

export const getScore = ({ elementType }: Match) => (isBoard(elementType) ? TITLE_SCORE : 1);

/** For a connection that searches. */
export const createMatchesTable = (db: Database) =>
  db.run('CREATE TEMP TABLE matches (id, elementType, boardId, time)');

const IS_MATCH = `instr(folded, ?1)
  AND (?2 = '[]' OR search_texts.element_type IN (SELECT value FROM json_each(?2)))`;
const getValues = ({ phrase, types }: Query) => [fold(phrase), JSON.stringify(types)];

const IS_CLONE_IN_PLACE = `clone.element_type = 'CLONE' AND clone.state = 'PRESENT' AND clone.board_id IS NOT NULL`;

/**
 * Gathers the matches of all users, for the functions below: a single letter has tens of thousands, and to hand each of
 * them over takes several times longer than to find them. The latest stand last in the index and come first here, where
 * the best are then found soonest.
 */
export function gatherMatches(db: Database, query: Query) {
  db.run('DELETE FROM temp.matches');
  db.run(
    `INSERT INTO temp.matches (id, elementType, boardId, time)
     SELECT element_id, element_type, board_id, changed_at
     FROM search_texts NOT INDEXED WHERE ${IS_MATCH} ORDER BY rowid DESC`,
    ...getValues(query),
  );
  // A clone has the words of its original, which are read once for all of its clones.
  db.run(
    `INSERT INTO temp.matches (id, elementType, boardId, time)
     SELECT clone.id, search_texts.element_type, clone.board_id, search_texts.changed_at
     FROM search_texts CROSS JOIN elements AS clone ON clone.link_to = element_id AND ${IS_CLONE_IN_PLACE}
     WHERE element_id IN (SELECT link_to FROM elements WHERE link_to IS NOT NULL) AND ${IS_MATCH}`,
    ...getValues(query),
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

/** What has changed since it was indexed may have lost the text, or be gone, before people came who must not read it. */
const IS_UNCHANGED = 'element_id NOT IN search_pending AND element_id NOT IN search_taken';

/** The best matches on one board, with their texts. */
export const getBestMatchesOn = (db: Database, query: Query, boardId: ElementId, limit: number) =>
  db.all<Match & { texts: string }>(
    `SELECT element_id AS id, element_type AS elementType, board_id AS boardId, texts
     FROM (SELECT * FROM search_texts WHERE element_id = ?3 AND ${IS_MATCH} AND ${IS_UNCHANGED} UNION ALL
       SELECT * FROM (SELECT * FROM search_texts
         WHERE board_id = ?3 AND element_id != ?3 AND ${IS_MATCH} AND ${IS_UNCHANGED} ORDER BY changed_at DESC LIMIT ?4)
       UNION ALL SELECT * FROM (
         SELECT clone.id, search_texts.element_type, clone.board_id, clone.changed_at, NULL, texts
         FROM elements AS clone CROSS JOIN search_texts ON element_id = clone.link_to
         WHERE clone.board_id = ?3 AND ${IS_CLONE_IN_PLACE} AND ${IS_MATCH} AND ${IS_UNCHANGED}
         ORDER BY clone.changed_at DESC LIMIT ?4))
     ORDER BY element_type = 'BOARD' DESC, changed_at DESC LIMIT ?4`,
    ...[...getValues(query), boardId, limit],
  );
