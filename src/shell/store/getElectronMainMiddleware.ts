import { createFailedActionsMiddleware } from '#client/store/failedActionsMiddleware.ts';
import type { AppMiddleware } from '#client/store/storeTypes.ts';
import { createThunkMiddleware } from '#client/store/thunkMiddleware.ts';
import type { SocketManager } from '#client/utils/socket/SocketManager.ts';
import { createSocketMiddleware } from '#client/utils/socket/socketMiddleware.ts';
import { autoUpdateMiddleware } from '../autoUpdate/autoUpdateMiddleware.ts';
import { remoteStoreMainMiddleware } from '../bridge/remoteStoreMainMiddleware.ts';
import { electronAnalyticsMiddleware } from '../errorReporter.ts';
import type { Host } from '../host/hostTypes.ts';
import { electronThemeMiddleware } from '../theme/electronThemeMiddleware.ts';
import { endedSessionMiddleware } from './endedSessionMiddleware.ts';
import { spellCheckMiddleware } from './spellCheckStatus.ts';

type MiddlewareOptions = { socketManager: SocketManager; host: Host };

export const getElectronMainMiddleware = ({ socketManager, host }: MiddlewareOptions): AppMiddleware[] => [
  createThunkMiddleware(),
  endedSessionMiddleware,
  createSocketMiddleware(socketManager),
  autoUpdateMiddleware(host.updater),
  remoteStoreMainMiddleware(host.messages),
  electronAnalyticsMiddleware,
  electronThemeMiddleware(host),
  spellCheckMiddleware(host.settings),
  createFailedActionsMiddleware(),
];
