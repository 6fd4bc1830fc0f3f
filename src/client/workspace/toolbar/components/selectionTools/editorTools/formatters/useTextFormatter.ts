import { useEffect, useState, useSyncExternalStore } from 'react';
import {
  useActiveTiptapEditorCallback,
  useTiptapActiveEditorSelector,
} from '#client/components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { useIsBlockEditorActive } from '#client/components/editor/store/activeBlockEditor.ts';
import { logger } from '#client/logger/logger.ts';
import { loadOnceServed } from '#client/routing/loadOnceServed.ts';
import { createNodeFormatter } from './nodeFormatter.ts';
import type { GetTextFormat, TextFormatter } from './textFormatter.ts';

let loadedBlockFormatter: typeof import('./blockFormatter.ts') | undefined;

/** Only those who edit a text in the block editor get this code. */
async function loadBlockFormatter() {
  try {
    loadedBlockFormatter ??= await loadOnceServed(() => import('./blockFormatter.ts'));
  } catch (error) {
    logger.error('Failed to load the tools of the block editor', error);
  }
  return loadedBlockFormatter;
}

function useBlockFormatter() {
  const isActive = useIsBlockEditorActive();
  const [blockFormatter, setBlockFormatter] = useState(loadedBlockFormatter);
  useEffect(() => {
    if (isActive) loadBlockFormatter().then(setBlockFormatter);
  }, [isActive]);
  return isActive ? blockFormatter : undefined;
}

const subscribeToNothing = () => () => {};

/** Follows the selection of whichever editor is being edited. False without one. */
export function useFormatterTest(test: (formatter: TextFormatter) => boolean) {
  const block = useBlockFormatter();
  const holdsForNodes = useTiptapActiveEditorSelector((editor) => !!editor && test(createNodeFormatter(editor)));
  const holdsForBlocks = useSyncExternalStore(block?.subscribe ?? subscribeToNothing, () => {
    const formatter = block?.getFormatter();
    return !!formatter && test(formatter);
  });
  return block ? holdsForBlocks : holdsForNodes;
}

/** The callback keeps its identity, and acts on the editor that is being edited when it is called. */
export const useFormatterCallback = (run: (formatter: TextFormatter) => void) =>
  useActiveTiptapEditorCallback((editor) => {
    const formatter = loadedBlockFormatter?.getFormatter() ?? (editor && createNodeFormatter(editor));
    if (formatter) run(formatter);
  });

export const useTextFormat = (getFormat: GetTextFormat) => ({
  isActive: useFormatterTest((formatter) => getFormat(formatter).isActive()),
  isEnabled: useFormatterTest((formatter) => getFormat(formatter).isEnabled?.() ?? true),
  apply: useFormatterCallback((formatter) => getFormat(formatter).apply()),
});
