import { logger } from '../logger/logger.ts';

// The browser may refuse (no user gesture, an embedding page); the application then carries on in its window.
const logRefusal = (error: unknown) => logger.warn('Could not switch full screen', error);

export function enterFullscreen() {
  if (!document.fullscreenElement) document.documentElement.requestFullscreen?.().catch(logRefusal);
}

export function exitFullscreen() {
  if (document.fullscreenElement) document.exitFullscreen().catch(logRefusal);
}
