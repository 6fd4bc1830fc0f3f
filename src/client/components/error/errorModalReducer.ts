import { type ErrorModalAction, ErrorModalActionType, type ErrorNoticeData } from './errorModalActions.ts';

type ErrorModalState = { activeErrorNoticeId?: string; data?: ErrorNoticeData };
type OpenAction = Extract<ErrorModalAction, { type: typeof ErrorModalActionType.ERROR_MODAL_OPEN }>;

const NO_NOTICE: ErrorModalState = {};

function openNotice(state: ErrorModalState, { modalId, data, keepsFirst }: OpenAction): ErrorModalState {
  const lostTexts = state.data?.lostTexts;
  // Lost texts stand nowhere else, so no other notice may take their place.
  const isKept = state.activeErrorNoticeId && !data?.lostTexts && (keepsFirst || lostTexts);
  if (!isKept) {
    if (!data?.lostTexts) return { activeErrorNoticeId: modalId, data };
    const texts = [...(lostTexts ?? []), ...data.lostTexts];
    // Whichever notice came first, the address of a board that failed is left when this one is closed.
    return { activeErrorNoticeId: modalId, data: { isBoardFailure: state.data?.isBoardFailure, lostTexts: texts } };
  }
  return data?.isBoardFailure ? { ...state, data: { ...state.data, isBoardFailure: true } } : state;
}

export function errorModalReducer(state: ErrorModalState = NO_NOTICE, action: ErrorModalAction): ErrorModalState {
  switch (action.type) {
    case ErrorModalActionType.ERROR_MODAL_OPEN:
      return openNotice(state, action);
    case ErrorModalActionType.ERROR_MODAL_CLOSE:
      return NO_NOTICE;
    default:
      return state;
  }
}
