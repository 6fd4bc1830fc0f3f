import { useEffect, useSyncExternalStore } from 'react';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getThemeIsDarkMode } from '#client/theme/themeSelector.ts';

const WINDOW_CONTROLS_OVERLAY_CLASS = 'pwa-window-controls-overlay';
const WINDOW_TITLE_BAR_CLASS = 'pwa-window-title-bar';
const TITLE_BAR_COLOR = '#3d3d3d';

/** Where a browser can install the page, this tells whether the window's buttons lie over it. */
const getOverlay = () =>
  (navigator as { windowControlsOverlay?: EventTarget & { visible: boolean } }).windowControlsOverlay;

function watchOverlay(onChange: () => void) {
  getOverlay()?.addEventListener('geometrychange', onChange);
  return () => getOverlay()?.removeEventListener('geometrychange', onChange);
}

function getMetaThemeColor(isOverlayVisible: boolean | undefined, isDarkMode: boolean) {
  if (!isOverlayVisible) return TITLE_BAR_COLOR;
  return isDarkMode ? '#333333' : '#ffffff';
}

/** Makes the title bar of the installed page one with the header. */
export function PwaTitleBarStyle() {
  const isDarkMode = useAppSelector(getThemeIsDarkMode);
  const isOverlayVisible = useSyncExternalStore(watchOverlay, () => getOverlay()?.visible);

  useEffect(() => {
    if (isOverlayVisible === undefined) return undefined;
    const className = isOverlayVisible ? WINDOW_CONTROLS_OVERLAY_CLASS : WINDOW_TITLE_BAR_CLASS;
    document.body.classList.add(className);
    return () => document.body.classList.remove(className);
  }, [isOverlayVisible]);

  return <meta name="theme-color" content={getMetaThemeColor(isOverlayVisible, isDarkMode)} />;
}
