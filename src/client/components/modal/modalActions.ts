import { MODAL_CLOSE, MODAL_OPEN, MODAL_SET_STATE, type ModalName } from './modalConstants.ts';

type PlainModalState = Record<string, unknown>;

export const modalOpened = (modalName?: ModalName, state?: PlainModalState) =>
  ({ type: MODAL_OPEN, modalName, state }) as const;

const setModalState = (modalName: ModalName, state: PlainModalState) =>
  ({ type: MODAL_SET_STATE, modalName, state }) as const;

/** Closes whichever modal is open. The name only says whose state is dropped. */
export const modalClosed = (modalName?: ModalName) => ({ type: MODAL_CLOSE, modalName }) as const;

export type ModalAction = ReturnType<typeof modalOpened | typeof setModalState | typeof modalClosed>;
