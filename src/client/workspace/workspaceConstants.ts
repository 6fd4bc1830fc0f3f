import { BoardSection } from '#common/boards/boardConstants.ts';

/** The areas in which an element can be shown and the user's focus can be. */
export const WORKSPACE_SECTIONS = {
  CANVAS: BoardSection.CANVAS,
  INBOX: BoardSection.INBOX,
  QUICK_NOTES: BoardSection.QUICK_NOTES,
  TRASH_PERSONAL: 'TRASH_PERSONAL',
  TRASH_OTHERS: 'TRASH_OTHERS',
} as const;

export type WorkspaceSection = (typeof WORKSPACE_SECTIONS)[keyof typeof WORKSPACE_SECTIONS];
