import { DEFAULT_EXPERIMENTS } from '#common/experiments/defaultExperiments.ts';
import { ExperimentId, type ExperimentRecord } from '#common/experiments/experimentsConstants.ts';
import { getIsExperimentMatchedToUser } from '#common/experiments/experimentUtil.ts';
import type { Database } from '#server/database/database.ts';
import type { StoredUser } from '../users/userStore.ts';

/** Experiments that are on for everybody from the first start; after that, staff decide. */
const SUPPORTED_EXPERIMENTS: readonly ExperimentId[] = [
  ExperimentId.aiAssistant,
  ExperimentId.clientLocalCache,
  ExperimentId.clientPersistence,
  ExperimentId.disableAutoShiftLimit,
  ExperimentId.tiptapConversion,
];

export function createExperimentStore(db: Database) {
  db.transaction(() => {
    for (const experiment of DEFAULT_EXPERIMENTS) {
      const record = { ...experiment, globalEnabled: SUPPORTED_EXPERIMENTS.includes(experiment._id) };
      db.run('INSERT OR IGNORE INTO experiments (id, record) VALUES (?, ?)', record._id, JSON.stringify(record));
    }
  });

  /** Oldest first, archived ones too. */
  const getAll = () =>
    db
      .all<{ record: string }>('SELECT record FROM experiments ORDER BY rowid')
      .map(({ record }): ExperimentRecord => JSON.parse(record));

  const get = (id: string) => getAll().find(({ _id }) => _id === id);

  return {
    getAll,
    get,

    isOnFor(user: StoredUser | undefined, id: ExperimentId) {
      const experiment = get(id);
      return !!user && !!experiment && getIsExperimentMatchedToUser(experiment, user)[0];
    },

    save(experiment: ExperimentRecord) {
      db.run(
        'INSERT INTO experiments (id, record) VALUES (?1, ?2) ON CONFLICT DO UPDATE SET record = ?2',
        ...[experiment._id, JSON.stringify(experiment)],
      );
    },

    /** The users' own flags for the experiment go too. */
    remove(id: string) {
      db.transaction(() => {
        db.run('DELETE FROM experiments WHERE id = ?', id);
        db.run(
          `UPDATE /* goes through all */ users SET record = json_remove(record, ?1)
           WHERE id IN (SELECT id FROM readable_users WHERE json_type(record, ?1) IS NOT NULL)`,
          `$.flags.${id}`,
        );
      });
    },
  };
}

export type ExperimentStore = ReturnType<typeof createExperimentStore>;
