import { createMailer } from './app/components/mail/mailer.ts';
import { serveOutbox } from './app/components/mail/serveOutbox.ts';
import { servePage } from './app/components/page/servePage.ts';
import { attachMainSocket } from './app/components/socket/mainSocket.ts';
import { ensureSystemUser } from './app/components/users/createAccount.ts';
import { serveUpdates } from './app/components/versions/serveUpdates.ts';
import { createHttpServer } from './app/http/httpServer.ts';
import { serveRoutes } from './app/http/serveRoutes.ts';
import { ROUTES } from './app/routes.ts';
import { openStores } from './app/serviceContext.ts';
import type { Settings } from './settings.ts';

export async function startService(settings: Settings) {
  const { host, port, dataDir } = settings;
  const stores = openStores(dataDir);
  const app = createHttpServer();
  const mainSocket = attachMainSocket(app.server, stores);
  const getAppOrigin = () => app.listeningOrigin;
  const mailer = createMailer(stores.db, getAppOrigin);

  ensureSystemUser(stores);
  serveRoutes(app, { ...stores, publisher: mainSocket, mailer, getAppOrigin }, ROUTES);
  serveOutbox(app, mailer, settings);
  serveUpdates(app, settings);
  await servePage(app, settings);

  async function close() {
    await mainSocket.close();
    await app.close();
    stores.db.close();
  }

  try {
    return { origin: await app.listen({ host, port }), stores, close };
  } catch (error) {
    await close();
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    throw new Error(`Port ${port} is taken by another program: end that one, or set QUORVINE_PORT to a free port.`);
  }
}
