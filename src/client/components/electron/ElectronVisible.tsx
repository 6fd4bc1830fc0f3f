import type { ReactNode } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getIsElectronSelector } from './electronSelector.ts';

export function ElectronVisible({ children }: { children?: ReactNode }) {
  return useAppSelector(getIsElectronSelector) ? children : null;
}
