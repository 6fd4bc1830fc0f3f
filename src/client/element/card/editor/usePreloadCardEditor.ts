import { useEffect } from 'react';
import { rIC } from '#client/utils/rIC.ts';
import { lazyCardEditor } from './CardTiptapEditor.tsx';

const SIGNS_OF_USE = ['pointermove', 'pointerdown', 'keydown'];

/** Fetches the editor at the first sign of somebody who may write. A board that is only read never needs it. */
export function usePreloadCardEditor(mayWrite: boolean) {
  useEffect(() => {
    if (!mayWrite) return;
    const listening = new AbortController();
    const preload = () => {
      listening.abort();
      rIC(lazyCardEditor.load);
    };
    for (const type of SIGNS_OF_USE) {
      window.addEventListener(type, preload, { capture: true, signal: listening.signal });
    }
    return () => listening.abort();
  }, [mayWrite]);
}
