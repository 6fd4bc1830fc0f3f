import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { createClock } from '../database/clock.ts';
import { openDatabase } from '../database/database.ts';
import type { Settings } from '../settings.ts';
import { createCodeStore } from './components/auth/codeStore.ts';
import { createKnownBrowsers } from './components/auth/knownBrowsers.ts';
import { createSignInLimit } from './components/auth/signInLimit.ts';
import { createChores } from './components/chores/chores.ts';
import { createCommentStore } from './components/comments/commentStore.ts';
import { createEditLog } from './components/editLog/editLog.ts';
import { createBoardRoom } from './components/elementStore/boardRoom.ts';
import { createElementStore } from './components/elementStore/elementStore.ts';
import { createExperimentStore } from './components/experiments/experimentStore.ts';
import { createExportFiles } from './components/exports/exportFiles.ts';
import { createBlockReader } from './components/exports/linear/blockReader.ts';
import { createHistoryStore } from './components/history/historyStore.ts';
import { createIdSource } from './components/ids/idSource.ts';
import { createInviteLimit } from './components/invitations/inviteChecks.ts';
import type { Mailer } from './components/mail/mailer.ts';
import { createMailLimits } from './components/mail/mailLimits.ts';
import { createUnsubscribeLinks } from './components/mail/unsubscribeLinks.ts';
import type { ActivityEvents } from './components/notifications/activity.ts';
import { createNotificationStore } from './components/notifications/notificationStore.ts';
import { readPushKeys } from './components/notifications/pushKeys.ts';
import type { PushSender } from './components/notifications/pushSender.ts';
import { createPermissionStore } from './components/permissions/permissionStore.ts';
import { createPermissionTokens } from './components/permissions/permissionTokens.ts';
import { createSearchIndex } from './components/search/searchIndex.ts';
import { createSearchThread } from './components/search/searchThread.ts';
import { createSessionStore } from './components/sessions/sessionStore.ts';
import { createSigner } from './components/sessions/signer.ts';
import { createFileStorage } from './components/storage/fileStorage.ts';
import { createUploadRoom } from './components/storage/uploadRoom.ts';
import { createUploadTickets } from './components/storage/uploadTickets.ts';
import { createUserStore } from './components/users/userStore.ts';
import type { GetCallerAddress } from './http/callerAddress.ts';
import type { Publisher } from './publisher.ts';
import { createRateLimit } from './usage.ts';

/** A whole class types the password in the same minute, from one address. Only mistakes count. */
const createBoardPasswordLimit = (networks: number) =>
  createRateLimit(10 * networks, MINUTE, 'Too many attempts. Try again in a minute.', { atOnce: 60 * networks });

/** Everything that the service keeps. `db.close` closes it. */
export function openStores(dataDir: string) {
  mkdirSync(dataDir, { recursive: true, mode: 0o700 });
  const databasePath = join(dataDir, 'quorvine.sqlite');
  const db = openDatabase(databasePath);
  const signer = createSigner(dataDir);
  const permissions = createPermissionStore(db);
  const getTime = createClock(db);
  const boardRoom = createBoardRoom(db);
  const elements = createElementStore(db, getTime, boardRoom);
  const storage = createFileStorage(db, dataDir);

  return {
    db,
    getTime,
    ids: createIdSource(db),
    users: createUserStore(db),
    experiments: createExperimentStore(db),
    sessions: createSessionStore(db, signer),
    elements,
    boardRoom,
    editLog: createEditLog(db),
    comments: createCommentStore(db, boardRoom),
    chores: createChores(db),
    notifications: createNotificationStore(db),
    pushKeys: readPushKeys(dataDir),
    activity: new EventEmitter<ActivityEvents>(),
    history: createHistoryStore(db),
    codes: createCodeStore(db),
    mailLimits: createMailLimits(),
    inviteLimit: createInviteLimit(db),
    unsubscribeLinks: createUnsubscribeLinks(signer),
    signInLimit: createSignInLimit(),
    knownBrowsers: createKnownBrowsers(db),
    boardPasswordLimit: createBoardPasswordLimit(1),
    boardPasswordLimitInAll: createBoardPasswordLimit(10),
    storage,
    uploadRoom: createUploadRoom({ db, elements, storage }),
    uploadTickets: createUploadTickets(signer),
    searchThread: createSearchThread(databasePath),
    searchIndex: createSearchIndex(db, databasePath),
    exportFiles: createExportFiles(dataDir),
    blockReader: createBlockReader(databasePath),
    exportLimit: createRateLimit(1, 20 * SECOND, 'Please wait until your other export is made.'),
    reportLimit: createRateLimit(60, MINUTE, 'Too many reports. Please try again in a minute.'),
    profileLimit: createRateLimit(
      10,
      MINUTE,
      'Your name or picture has changed too often. Please try again in a minute.',
    ),
    fetchLimit: createRateLimit(60, MINUTE, 'Too many addresses were fetched. Please try again in a minute.'),
    permissions,
    permissionTokens: createPermissionTokens(permissions, signer),
  };
}

export type Stores = ReturnType<typeof openStores>;
export type ServiceContext = Stores & {
  publisher: Publisher;
  mailer: Mailer;
  pushSender: PushSender;
  browser: Settings['browser'];
  getCallerAddress: GetCallerAddress;
  /** The address that the service listens at. Its own browser reaches it by that. */
  getOwnOrigin(): string;
  getOwnFilesOrigin(): string;
  /** The address under which people reach the service. */
  getAppOrigin(): string;
  /** That of the stored files, for somebody who has reached the service under this host name. */
  getFilesOrigin(hostname: string): string;
};
