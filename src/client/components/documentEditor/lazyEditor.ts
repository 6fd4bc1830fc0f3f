import type { ComponentType } from 'react';
import { logger } from '../../logger/logger.ts';
import { loadOnceServed } from '../../routing/loadOnceServed.ts';
import type { LiveTextProps } from './elementTextTypes.ts';

export type LiveEditor = ComponentType<LiveTextProps>;

/** One kind of editor, kept out of the first bundle. Once it is there, editing starts within the same render. */
export function createLazyEditor(importEditor: () => Promise<LiveEditor>) {
  let loaded: LiveEditor | undefined;

  async function load() {
    try {
      loaded ??= await loadOnceServed(importEditor);
    } catch (error) {
      logger.error('Failed to load the text editor', error);
    }
    return loaded;
  }

  return { load, getLoaded: () => loaded };
}

export type LazyEditor = ReturnType<typeof createLazyEditor>;
