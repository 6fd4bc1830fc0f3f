import type { ReactNode } from 'react';
import { PopupSheet } from '#client/mobile/structural/sheet/PopupSheet.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';

export const REACTION_SHEET = {
  label: 'Reactions',
  className: 'MobileReactionSheet',
  closingControls: '.emoji-list button',
};

type MobileReactionSheetProps = { instanceId?: string; onClosed: () => void; children: ReactNode };

/** The sheet of the button beside the reactions of one element or comment. */
export const MobileReactionSheet = (props: MobileReactionSheetProps) => (
  <PopupSheet {...REACTION_SHEET} {...props} sheetId={SheetType.ElementReactionTool} />
);
