import { workerData } from 'node:worker_threads';
import { openForReading } from '#server/database/database.ts';
import { serveOrders } from '../../databaseThread.ts';
import { createCommentStore } from '../comments/commentStore.ts';
import { createElementStore } from '../elementStore/elementStore.ts';
import { initialiseElementTypes } from '../elements/initialiseElementTypes.ts';
import { createHistoryStore } from '../history/historyStore.ts';
import { createPermissionStore } from '../permissions/permissionStore.ts';
import { searchTrash } from '../trash/trashSearch.ts';
import { createUserStore } from '../users/userStore.ts';
import { searchBoards, searchElements } from './search.ts';
import { createMatchesTable } from './searchMatches.ts';
import type { SearchOrder } from './searchThread.ts';

initialiseElementTypes();
const db = openForReading(workerData);
createMatchesTable(db);
const fixedStores = {
  db,
  comments: createCommentStore(db),
  users: createUserStore(db),
  history: createHistoryStore(db),
  permissions: createPermissionStore(db),
};

function search({ kind, request }: SearchOrder) {
  // Each search has an element store of its own: the store remembers what it has read, and does not hear of what the
  // service writes.
  const stores = { ...fixedStores, elements: createElementStore(db, Date.now) };
  return db.transaction(() => {
    if (kind === 'trash') return searchTrash(stores, request);
    return kind === 'boards' ? searchBoards(stores, request) : searchElements(stores, request);
  });
}

serveOrders((order: SearchOrder) => JSON.stringify(search(order)));
