export const MODAL_OPEN = 'MODAL_OPEN';
export const MODAL_SET_STATE = 'MODAL_SET_STATE';
export const MODAL_CLOSE = 'MODAL_CLOSE';

/** The modals that have no route of their own. */
export const ModalName = {
  SHORTCUTS: 'SHORTCUTS',
  SHARE: 'SHARE',
  TABLE_ANNOUNCEMENT: 'TABLE_ANNOUNCEMENT',
  AI_REPORT_FEEDBACK: 'AI_REPORT_FEEDBACK',
} as const;
export type ModalName = keyof typeof ModalName;

/** Stands for a modal that was opened without a name: it counts as open, and nothing is drawn for it. */
export const UNNAMED_MODAL = 'true';

export const MODAL_TRANSITION = { name: 'fade-grow', timeout: 600, appear: true } as const;
