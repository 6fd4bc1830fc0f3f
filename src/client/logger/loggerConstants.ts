/** Channel names are dotted paths: the debug setting of a shorter path covers those below it. */
export const LoggerChannel = {
  ANALYTICS: 'analytics',
  PERSISTENCE_LAYER: 'persistence-layer',
  PERSISTENCE_LAYER_MIDDLEWARE: 'persistence-layer.middleware',
  PERSISTENCE_LAYER_WORKER: 'persistence-layer.worker',
  PERSISTENCE_LAYER_WORKER_SELECTOR_CALCULATOR: 'persistence-layer.worker.selector-calculator',
  PERSISTENCE_LAYER_WORKER_STORE_INITIALISER: 'persistence-layer.worker.store-initialiser',
  PURGING_SYSTEM: 'purging-system',
  APP_SERVER_RECONNECTION: 'app-server-reconnection',
  VISIBLE_CONNECTION_STATUS: 'visible-connection-status',
  INSTANT_APP: 'instant-app',
  PLATFORM_SUPPORT: 'platform-support',
  ASYNC_RESOURCE: 'async-resource',
  SERVICE_WORKER: 'service-worker',
  SERVICE_WORKER_REGISTRATION: 'service-worker.registration',
  SERVICE_WORKER_PUSH_NOTIFICATION_MANAGER: 'service-worker.push-notifications-manager',
  STORE_LOG: 'store-log',
  STORE_LOG_MAIN: 'store-log.main',
  STORE_LOG_MEASUREMENTS: 'store-log.measurements',
  STORE_LOG_COLLAB: 'store-log.collab',
  STORE_LOG_EDITOR: 'store-log.editor',
} as const;

/** A larger number means more output. */
export const LogLevel = { ERROR: 0, WARN: 100, INFO: 200, FINE: 300, FINER: 400, FINEST: 500 } as const;
