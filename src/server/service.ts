import { servePage } from './app/components/page/servePage.ts';
import { attachMainSocket } from './app/components/socket/mainSocket.ts';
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

  serveRoutes(app, { ...stores, publisher: mainSocket }, ROUTES);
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
