import { type ErrorModalAction, ErrorModalActionType, type ErrorNoticeData } from './errorModalActions.ts';
import { hasLostWork } from './errorNoticeSelector.ts';

type ErrorModalState = { activeErrorNoticeId?: string; data?: ErrorNoticeData };
type OpenAction = Extract<ErrorModalAction, { type: typeof ErrorModalActionType.ERROR_MODAL_OPEN }>;

const NO_NOTICE: ErrorModalState = {};

/** Answers nothing if both are empty. */
const join = <Item>(first: Item[] = [], second: Item[] = []) =>
  first.length + second.length > 0 ? [...first, ...second] : undefined;

function openNotice(state: ErrorModalState, { modalId, data, keepsFirst }: OpenAction): ErrorModalState {
  // Lost work stands nowhere else, so no other notice may take its place.
  const isKept = state.activeErrorNoticeId && !hasLostWork(data) && (keepsFirst || hasLostWork(state.data));
  if (!isKept) {
    if (!hasLostWork(data)) return { activeErrorNoticeId: modalId, data };
    const before = hasLostWork(state.data) ? state.data : undefined;
    return {
      // The notice of texts shows files too.
      activeErrorNoticeId: before?.lostTexts && !data?.lostTexts ? state.activeErrorNoticeId : modalId,
      data: {
        // Whichever notice came first, the address of a board that failed is left when this one is closed.
        isBoardFailure: state.data?.isBoardFailure,
        isBoardFull: data?.isBoardFull,
        lostTexts: join(before?.lostTexts, data?.lostTexts),
        lostFiles: join(before?.lostFiles, data?.lostFiles),
      },
    };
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
