import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { lazyCardEditor } from '../element/card/editor/CardTiptapEditor.tsx';
import { loadOnceServed } from '../routing/loadOnceServed.ts';
import { rIC } from '../utils/rIC.ts';

const SIGNS_OF_USE = ['pointermove', 'pointerdown', 'keydown', 'dragenter'];

async function loadForWriters() {
  await lazyCardEditor.load();
  await loadOnceServed(async () => (await import('./loadReceivers.ts')).loadReceivers());
}

/**
 * Fetches the editor, and what takes files and pasted texts, at the first sign that somebody is there who may write. A board
 * that is only read never needs them.
 */
export function usePreloadForWriters(mayWrite: boolean) {
  useEffect(() => {
    if (!mayWrite) return;
    const listening = new AbortController();
    const preload = () => {
      listening.abort();
      rIC(() => void loadForWriters().catch(noop));
    };
    for (const type of SIGNS_OF_USE) {
      window.addEventListener(type, preload, { capture: true, signal: listening.signal });
    }
    return () => listening.abort();
  }, [mayWrite]);
}
