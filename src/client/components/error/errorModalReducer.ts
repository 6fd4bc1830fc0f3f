import { type ErrorModalAction, ErrorModalActionType, type ErrorNoticeData } from './errorModalActions.ts';

type ErrorModalState = { activeErrorNoticeId?: string; data?: ErrorNoticeData };

const NO_NOTICE: ErrorModalState = {};

export function errorModalReducer(state: ErrorModalState = NO_NOTICE, action: ErrorModalAction): ErrorModalState {
  switch (action.type) {
    case ErrorModalActionType.ERROR_MODAL_OPEN:
      return { activeErrorNoticeId: action.modalId, data: action.data };
    case ErrorModalActionType.ERROR_MODAL_CLOSE:
      return NO_NOTICE;
    default:
      return state;
  }
}
