import { useEffect } from 'react';
import { getSpellCheckStatus } from '#common/electron/electronSelectors.ts';
import { useAppSelector } from '../../store/storeHooks.ts';

/** Every editor and field inherits the body's setting. */
export function useSpellCheckStatus() {
  const isOn = useAppSelector(getSpellCheckStatus);

  useEffect(() => {
    if (isOn) return;
    document.body.setAttribute('spellcheck', 'false');
    return () => document.body.removeAttribute('spellcheck');
  }, [isOn]);
}
