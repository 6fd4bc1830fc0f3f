import type { ElementId } from '#common/elements/elementModel.ts';
import { drawClientId, isSharedClientId } from '#common/uid/clientId.ts';
import { getClientId } from '#common/uid/idValidator.ts';
import type { Database } from '#server/database/database.ts';
import { foreignId } from '../../http/refusals.ts';

/** Stands for the service, and for accounts that have been deleted: no user makes ids with such a client id. */
const NO_USER = '';

/**
 * Who makes ids with which client id: whoever has stored something under it first. Windows name what they make, so anybody
 * else could take the ids that one of them is about to use.
 */
export function createClientIds(db: Database) {
  const getOwner = (clientId: string) =>
    db.get<{ userId: string }>('SELECT user_id AS userId FROM client_ids WHERE id = ?', clientId)?.userId;

  const setOwner = (clientId: string, userId: string) =>
    void db.run('INSERT INTO client_ids (id, user_id) VALUES (?, ?)', clientId, userId);

  function drawFree(): string {
    const clientId = drawClientId();
    return getOwner(clientId) === undefined ? clientId : drawFree();
  }

  return {
    drawFree,
    keepForService: (clientId: string) => setOwner(clientId, NO_USER),

    /** For the id of something new, within the transaction that stores it. */
    requireOwnId(id: ElementId, userId: string) {
      const clientId = getClientId(id);
      if (isSharedClientId(clientId)) return;
      const ownerId = getOwner(clientId);
      if (ownerId === undefined) setOwner(clientId, userId);
      else if (ownerId !== userId) throw foreignId();
    },

    removeAllOf: (userId: string) =>
      db.run('UPDATE /* goes through all */ client_ids SET user_id = ? WHERE user_id = ?', NO_USER, userId),
  };
}
