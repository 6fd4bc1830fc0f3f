import type { ReactNode } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { popupOpenSelector } from './popupOpenSelector.ts';

export const PopupVisible = ({ popupId, children }: { popupId: string; children?: ReactNode }) =>
  useAppSelector(popupOpenSelector(popupId)) ? children : null;
