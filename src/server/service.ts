/*
 * Brings the service up and takes it down again. The data is opened first; then two HTTP servers,
 * one for the application and one for files, are set up around a shared context, and they listen
 * only when everything is registered. Some background work waits until both ports are taken. The
 * close function handed to the caller ends the parts in a fixed order, and also clears up when a
 * port cannot be taken. Failures that come from the data are reworded to name its folder.
 */
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import type { FastifyInstance } from 'fastify';
import { SECOND } from '#common/utils/timeUtil.ts';
import { serveUnsubscribing } from './app/components/account/serveUnsubscribing.ts';
import { turnAwayBannedAddresses } from './app/components/admin/addressRules.ts';
import { initialiseElementTypes } from './app/components/elements/initialiseElementTypes.ts';
import { serveEmoji } from './app/components/emoji/serveEmoji.ts';
import { withdrawHeadlessBrowsers } from './app/components/exports/headlessPage.ts';
import { createMailer } from './app/components/mail/mailer.ts';
import { startMailQueue } from './app/components/mail/mailQueue.ts';
import { serveOutbox } from './app/components/mail/serveOutbox.ts';
import { startFillingCopies } from './app/components/media/fillCopies.ts';
import { startMediaJobs } from './app/components/media/mediaJobs.ts';
import { serveMedia } from './app/components/media/serveMedia.ts';
import { startNotifier } from './app/components/notifications/notifier.ts';
import { createPushSender } from './app/components/notifications/pushSender.ts';
import { servePage } from './app/components/page/servePage.ts';
import { attachMainSocket } from './app/components/socket/mainSocket.ts';
import { startFileCleaner } from './app/components/storage/fileCleaner.ts';
import { createFilesServer } from './app/components/storage/filesServer.ts';
import { ensureSystemUser } from './app/components/users/createAccount.ts';
import { serveUpdates } from './app/components/versions/serveUpdates.ts';
import { createCallerAddressReader } from './app/http/callerAddress.ts';
import { createHttpServer } from './app/http/httpServer.ts';
import { createOwnPageTest } from './app/http/ownPages.ts';
import { serveRoutes } from './app/http/serveRoutes.ts';
import { ROUTES } from './app/routes.ts';
import { openStores, type Stores } from './app/serviceContext.ts';
import { explainFailure } from './database/database.ts';
import type { Settings } from './settings.ts';

/**
 * The name of the setting goes into the message, so that each of the two ports is blamed on its
 * own one. Codes other than the two below, such as EADDRNOTAVAIL, are put down to the host.
 */
const listen = (app: FastifyInstance, host: string, port: number, setting: string) =>
  app.listen({ host, port }).catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'EADDRINUSE')
      throw new Error(`Port ${port} is taken by another program: end that one, or set ${setting} to a free port.`);
    if (error.code === 'EACCES') throw new Error(`You may not use port ${port}: set ${setting} to one above 1023.`);
    throw new Error(`QUORVINE_HOST must be an address of this machine, and not "${host}" (${error.message}).`);
  });

const refuseData = (dataDir: string, { message }: Error) =>
  new Error(`The data in ${dataDir} cannot be used: ${message}. To use another folder, set QUORVINE_DATA_DIR.`);

export function openData(dataDir: string) {
  try {
    return openStores(dataDir);
  } catch (error) {
    // A failure without an explanation is blamed on the data as well, since opening it is all that
    // was tried here.
    throw refuseData(dataDir, explainFailure(error, dataDir) ?? (error as Error));
  }
}

export async function startService(settings: Settings) {
  initialiseElementTypes();
  const stores = openData(settings.dataDir);
  return serve(stores, settings).catch((error) => {
    // After a regular end the file is not checked, and the first search through it may come upon the damage.
    const failure = explainFailure(error, settings.dataDir);
    // Unlike in openData, an error without an explanation passes unchanged: it may be a taken
    // port, which has nothing to do with the folder.
    throw failure ? refuseData(settings.dataDir, failure) : error;
  });
}

async function serve(stores: Stores, settings: Settings) {
  const { host, port, filesPort } = settings;
  const isOwnPage = createOwnPageTest(settings);
  const app = createHttpServer(isOwnPage);
  const getCallerAddress = createCallerAddressReader(settings);
  const filesApp = await createFilesServer(stores, getCallerAddress);
  const mainSocket = attachMainSocket(app.server, stores, getCallerAddress, isOwnPage);
  // A function and not a value, because a server knows its address only once it listens, and the
  // context is built before that.
  const getOwnOrigin = () => app.listeningOrigin;
  const getAppOrigin = () => settings.url ?? getOwnOrigin();
  // With port 0 the system picks one: the setting then still says 0, while the listening server
  // tells the real number. Until it listens, address() is null and the setting is used.
  const getFilesPort = () => (filesApp.server.address() as AddressInfo | null)?.port ?? filesPort;
  const mailQueue = startMailQueue(stores, settings.mail);
  const mailer = createMailer(stores, getAppOrigin, mailQueue);
  const context = {
    ...stores,
    publisher: mainSocket,
    mailer,
    pushSender: createPushSender(stores),
    browser: settings.browser,
    getCallerAddress,
    getOwnOrigin,
    getOwnFilesOrigin: () => filesApp.listeningOrigin,
    getAppOrigin,
    getFilesOrigin: (hostname: string) => settings.filesUrl ?? `http://${hostname}:${getFilesPort()}`,
  };
  const stopMediaJobs = startMediaJobs(context);
  const stopNotifier = startNotifier(context);
  /** What ends the work that only begins when people can already come in. */
  const endings: (() => void)[] = [];

  ensureSystemUser(stores);
  turnAwayBannedAddresses(app, stores.db, getCallerAddress);
  serveRoutes(app, context, ROUTES);
  await serveMedia(app, context);
  await serveUnsubscribing(app, context);
  const getOutboxUrl = serveOutbox(app, context, settings);
  serveEmoji(app);
  serveUpdates(app, settings);
  await servePage(app, settings, { ...stores, getFilesPort, pushKey: stores.pushKeys.publicKey });

  // Also runs after a start that failed at a port, when a server may never have listened and
  // endings is still empty.
  async function close() {
    await mainSocket.close();
    // The notifier ends after the socket: the messages still in hand may be worth a notification.
    stopNotifier();
    stores.chores.close();
    for (const end of endings) end();
    // A window in a tunnel does not answer the farewell, and would hold up the next start for half a minute.
    await Promise.race([app.close(), wait(SECOND)]);
    await filesApp.close();
    await withdrawHeadlessBrowsers();
    await stopMediaJobs();
    await mailQueue?.close();
    await stores.searchThread.close();
    await stores.searchIndex.close();
    await stores.blockReader.close();
    // Last, because the parts above may still use the database while they end.
    stores.db.close();
  }

  try {
    const origin = await listen(app, host, port, 'QUORVINE_PORT');
    await listen(filesApp, host, filesPort, 'QUORVINE_FILES_PORT');
    // Each of these calls begins its work and returns the function that ends it, which close()
    // runs later.
    endings.push(startFileCleaner(stores), stores.searchIndex.keepCurrent(), startFillingCopies(context));
    // The start does not wait for the chores; close() ends them through stores.chores.
    void stores.chores.workOff(context);
    return { origin, outboxUrl: getOutboxUrl(), stores, close };
  } catch (error) {
    // If the files port is the one that is taken, the application already listens, so its port and
    // the data folder have to be let go before the caller hears of the error.
    await close();
    throw error;
  }
}
