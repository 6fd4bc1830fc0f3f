import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { platformSingleton } from '../platformSingleton.ts';

export function checkImportantFeaturePlatformSupport() {
  const { supportsWorker: supportsWebWorkers, supportsIndexedDb, supportsServiceWorker } = platformSingleton.features;
  logger
    .createChannel(LoggerChannel.PLATFORM_SUPPORT)
    .info('Feature support:', { supportsWebWorkers, supportsIndexedDb, supportsServiceWorker });
}
