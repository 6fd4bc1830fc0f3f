import type { ReactNode } from 'react';
import { SheetType } from '../../structural/sheet/sheetTypes.ts';
import { PopupSheet } from './PopupSheet.tsx';

export const REACTION_SHEET = {
  label: 'Reactions',
  className: 'MobileReactionSheet',
  closingControls: '.emoji-list button',
};

type MobileReactionSheetProps = { instanceId?: string; onClosed: () => void; children: ReactNode };

/** For the button beside the reactions of one element or comment. */
export const MobileReactionSheet = (props: MobileReactionSheetProps) => (
  <PopupSheet {...REACTION_SHEET} {...props} sheetId={SheetType.ElementReactionTool} />
);
