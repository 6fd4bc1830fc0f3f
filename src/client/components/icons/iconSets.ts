import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import { isMediumGridSize, isSmallGridSize } from '../../utils/grid/gridUtils.ts';
import type { Drawing, IconSetIndex } from './drawing.ts';
import { ICON_SIZES, type IconSize } from './iconConstants.ts';
import { lightLargeIcons } from './light/large/index.ts';

/** The large light set ends every chain, so each of these names has a picture in both themes and at every size. */
export type IconName = keyof typeof lightLargeIcons;

/** Checks a name that is put together at run time, such as the picture of an element type. */
export const isIconName = (name: string): name is IconName => Object.hasOwn(lightLargeIcons, name);

type IconSet = {
  /** Absent until the set has arrived. */
  index?: IconSetIndex;
  preload: () => void;
};

const listeners = new Set<() => void>();

export function subscribeToIconSets(onArrival: () => void) {
  listeners.add(onArrival);
  return () => void listeners.delete(onArrival);
}

export function lazyIconSet(load: () => Promise<IconSetIndex>) {
  let _loading: Promise<void> | undefined;

  function receive(index: IconSetIndex) {
    set.index = index;
    for (const listener of listeners) listener();
  }

  const set: IconSet = {
    preload() {
      // A set that fails to load leaves placeholders: a missing picture must not take its view down.
      _loading ??= loadOnceServed(load).then(receive, (error) => console.warn('Could not load an icon set', error));
    },
  };
  return set;
}

const lightLarge: IconSet = { index: lightLargeIcons, preload() {} };
const lightMedium = lazyIconSet(async () => (await import('./light/medium/index.ts')).lightMediumIcons);
const lightSmall = lazyIconSet(async () => (await import('./light/small/index.ts')).lightSmallIcons);
const darkLarge = lazyIconSet(async () => (await import('./dark/large/index.ts')).darkLargeIcons);
const darkMedium = lazyIconSet(async () => (await import('./dark/medium/index.ts')).darkMediumIcons);
const darkSmall = lazyIconSet(async () => (await import('./dark/small/index.ts')).darkSmallIcons);

/** The sets that are asked for a name, in order. */
export type IconChain = readonly IconSet[];

const LIGHT_CHAINS: Record<IconSize, IconChain> = {
  SMALL: [lightSmall, lightMedium, lightLarge],
  MEDIUM: [lightMedium, lightLarge],
  LARGE: [lightLarge],
};

const DARK_CHAINS: Record<IconSize, IconChain> = {
  SMALL: [darkSmall, darkMedium, darkLarge, ...LIGHT_CHAINS.SMALL],
  MEDIUM: [darkMedium, darkLarge, ...LIGHT_CHAINS.MEDIUM],
  LARGE: [darkLarge, ...LIGHT_CHAINS.LARGE],
};

export const getIconChain = (isDark: boolean, size: IconSize) => (isDark ? DARK_CHAINS : LIGHT_CHAINS)[size];

export function getIconSizeForGridSize(gridSize: number): IconSize {
  if (isSmallGridSize(gridSize)) return ICON_SIZES.SMALL;
  return isMediumGridSize(gridSize) ? ICON_SIZES.MEDIUM : ICON_SIZES.LARGE;
}

export function preloadIconChain(chain: IconChain) {
  for (const set of chain) set.preload();
}

/** "loading" as long as a set that comes before the first one with this name has not arrived. */
export function findDrawing(chain: IconChain, name: string): Drawing | 'loading' | undefined {
  for (const { index } of chain) {
    if (!index) return 'loading';
    if (Object.hasOwn(index, name)) return index[name];
  }
  return undefined;
}
