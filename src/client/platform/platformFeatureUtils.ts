import type { PlatformFeatures } from '#common/platform/platformTypes.ts';
import { localStorageFeatureTest } from '../utils/services/localStorage/localStorage.ts';
import { getPageWindow } from './environment.ts';
import { matchesMediaQuery } from './platformBrowserUtils.ts';

export function getPlatformFeatures(): PlatformFeatures {
  const page = getPageWindow();
  const pageHas = (name: string) => page !== undefined && name in page;
  return {
    // `maxTouchPoints` would not do: a laptop with a touch screen reports some, yet is used with a mouse.
    isTouch: pageHas('ontouchstart'),
    isRetina: (page?.devicePixelRatio ?? 1) > 1,
    supportsMouse: matchesMediaQuery('(any-pointer: fine)'),
    supportsWebSockets: pageHas('WebSocket'),
    supportsSvg: pageHas('SVGSVGElement'),
    supportsContentEditable: page !== undefined && 'contentEditable' in page.document.documentElement,
    supportsLocalStorage: localStorageFeatureTest(),
    supportsIndexedDb: pageHas('indexedDB'),
    supportsWorker: pageHas('Worker'),
    supportsServiceWorker: page !== undefined && 'serviceWorker' in page.navigator,
  };
}
