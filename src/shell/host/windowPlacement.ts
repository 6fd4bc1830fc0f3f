import { ignoreFailure, type Pipe } from '#chromium/pipe.ts';
import type { WindowBounds } from './browser.ts';
import type { HostSettings } from './hostTypes.ts';
import type { WindowLine } from './windowLine.ts';

type WindowState = 'normal' | 'maximized' | 'minimized' | 'fullscreen';
type BrowserWindow = {
  windowId: number;
  bounds: { left: number; top: number; width: number; height: number; windowState: WindowState };
};

/** The bounds are those of the window in its normal state, to which a maximised one returns. */
type Placement = WindowBounds & { isMaximised?: boolean };

const SETTINGS_KEY = 'windowBounds';

export const readPlacement = (settings: HostSettings) =>
  (settings.get(SETTINGS_KEY) as Placement | undefined) ?? { width: 1440, height: 900 };

/** The browser forgets where an application window was. */
export function controlPlacement(pipe: Pipe, targetId: string, line: WindowLine, settings: HostSettings) {
  let placement = readPlacement(settings);
  let state: WindowState = placement.isMaximised ? 'maximized' : 'normal';

  const getWindow = () => pipe.send<BrowserWindow>('Browser.getWindowForTarget', { targetId });

  async function changeState(getNext: (current: WindowState) => WindowState) {
    const { windowId, bounds } = await getWindow();
    await pipe.send('Browser.setWindowBounds', { windowId, bounds: { windowState: getNext(bounds.windowState) } });
  }

  async function noteBounds() {
    const { left, top, width, height, windowState } = (await getWindow()).bounds;
    state = windowState;
    if (state === 'normal') placement = { x: left, y: top, width, height };
    else if (state === 'maximized') placement = { ...placement, isMaximised: true };
  }

  line.on('bounds-changed', () => noteBounds().catch(ignoreFailure));
  // The browser can no longer be asked about a window that is closing.
  line.on('last-bounds', (bounds) => {
    if (state === 'normal') placement = bounds;
  });
  process.on('exit', () => settings.set(SETTINGS_KEY, placement));
  if (placement.isMaximised) changeState(() => 'maximized').catch(ignoreFailure);

  return {
    minimize: () => changeState(() => 'minimized').catch(ignoreFailure),
    toggleFullScreen: () =>
      changeState((current) => (current === 'fullscreen' ? 'normal' : 'fullscreen')).catch(ignoreFailure),
  };
}
