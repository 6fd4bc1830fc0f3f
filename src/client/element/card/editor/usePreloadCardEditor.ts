import { useEffect } from 'react';
import { cancelIC, rIC } from '../../../utils/rIC.ts';
import { lazyCardEditor } from './CardTiptapEditor.tsx';

/** The browser is also idle while it waits for the board; that must be drawn first. */
const PRELOAD_DELAY_MS = 1000;

/** Fetches the editor of notes before anybody needs it. */
export function usePreloadCardEditor() {
  useEffect(() => {
    let request: number | undefined;
    const timer = setTimeout(() => {
      request = rIC(lazyCardEditor.load);
    }, PRELOAD_DELAY_MS);
    return () => {
      clearTimeout(timer);
      if (request !== undefined) cancelIC(request);
    };
  }, []);
}
