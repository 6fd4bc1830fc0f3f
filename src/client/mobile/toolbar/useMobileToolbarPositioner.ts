import { useEffect, useState } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getOnboardingDisableToolbar } from '../../workspace/onboarding/onboardingSelector.ts';

/** Answers the class that places the bar on the keyboard, or just behind its top edge; none at the screen's bottom. */
export function useMobileToolbarPositioner(isHidden: boolean) {
  const [state, setState] = useState<'none' | 'preparing' | 'revealed'>('none');
  // During the tour the bar stays at the bottom: a tip may be pointing at it.
  const isPinned = useAppSelector(getOnboardingDisableToolbar);

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    window.addEventListener('keyboardDidShow', () => setState((now) => (now === 'none' ? 'preparing' : now)), {
      signal,
    });
    window.addEventListener('keyboardWillHide', () => setState('none'), { signal });
    return () => listening.abort();
  }, []);

  // The start position must be drawn once before the bar can slide from it.
  useEffect(() => {
    if (state !== 'preparing') return;
    const frame = requestAnimationFrame(() => setState('revealed'));
    return () => cancelAnimationFrame(frame);
  }, [state]);

  if (state === 'none' || isPinned) return undefined;
  return state === 'preparing' || isHidden ? 'prepare-reveal-keyboard' : 'reveal-keyboard';
}
