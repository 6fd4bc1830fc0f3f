import { useEffect } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentIconChain } from './iconSelector.ts';
import { preloadIconChain } from './iconSets.ts';

/** Fetches the icon sets of the theme and grid size in use before the first icon asks for them. */
export function IconPreloader() {
  const chain = useAppSelector(getCurrentIconChain);
  useEffect(() => preloadIconChain(chain), [chain]);
  return null;
}
