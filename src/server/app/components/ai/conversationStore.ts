/*
 * Reads and writes the assistant conversations of one user, whose id is bound once and used in
 * each query. Updates build on the stored row, so changing the title keeps the messages and the
 * reverse.
 */
import type { AIConversationMessage, AiConversation, AiConversationStub } from '#common/api/aiApi.ts';
import type { Database } from '#server/database/database.ts';
import { countAdded } from '../elementStore/dailyRoom.ts';

const KEPT_MESSAGES = 200;

/** One user's conversations. Clients choose the ids, so an id means something only together with its user. */
export function getConversations(db: Database, userId: string) {
  function get(id: string): AiConversation {
    const row = db.get<{ title: string; messages: string }>(
      'SELECT title, messages FROM ai_conversations WHERE user_id = ? AND id = ?',
      userId,
      id,
    );
    // A missing row reads as an empty conversation, which lets update create and change in the
    // same way.
    return { _id: id, title: row?.title ?? '', messages: row ? JSON.parse(row.messages) : [] };
  }

  function update(id: string, changes: { title?: string; messages?: AIConversationMessage[] }) {
    const { title, messages } = { ...get(id), ...changes };
    // Of 203 messages, the oldest three are dropped.
    const values = [userId, id, title, JSON.stringify(messages.slice(-KEPT_MESSAGES)), Date.now()];
    // One transaction holds the write and its count, so neither is kept without the other.
    db.transaction(() =>
      countAdded(db, userId, () =>
        db.run(
          'INSERT OR REPLACE INTO ai_conversations (user_id, id, title, messages, updated_at) VALUES (?, ?, ?, ?, ?)',
          ...values,
        ),
      ),
    );
  }

  // A conversation that has only a title so far is left out.
  const getNewest = (limit: number) =>
    db.all<AiConversationStub>(
      `SELECT id AS _id, title FROM ai_conversations WHERE user_id = ? AND messages != '[]'
       ORDER BY updated_at DESC LIMIT ?`,
      userId,
      limit,
    );

  const removeAll = () => db.run('DELETE FROM ai_conversations WHERE user_id = ?', userId);

  return { get, update, getNewest, removeAll };
}
