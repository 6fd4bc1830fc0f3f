import { union } from 'es-toolkit';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import type { StoredText } from '#common/elements/writtenTexts.ts';
import { type ErrorModalAction, ErrorModalActionType, type ErrorNoticeData } from './errorModalActions.ts';
import { hasLostWork, tellsOfRefusal } from './errorNoticeSelector.ts';

type ErrorModalState = { activeErrorNoticeId?: string; data?: ErrorNoticeData };
type OpenAction = Extract<ErrorModalAction, { type: typeof ErrorModalActionType.ERROR_MODAL_OPEN }>;

const NO_NOTICE: ErrorModalState = {};

/** Answers nothing if both are empty. */
const join = <Item>(first: Item[] = [], second: Item[] = []) =>
  first.length + second.length > 0 ? [...first, ...second] : undefined;

/** Whoever goes on writing after a text was refused is refused it again, with more in it. */
const joinTexts = (first: StoredText[] = [], second: StoredText[] = []) =>
  join(
    first.filter((text) => !second.some((later) => getEditorJsonText(later).startsWith(getEditorJsonText(text)))),
    second,
  );

function openNotice(state: ErrorModalState, { modalId, data, keepsFirst }: OpenAction): ErrorModalState {
  // No other notice may take the place of one that tells what was refused.
  const isKept = state.activeErrorNoticeId && !tellsOfRefusal(data) && (keepsFirst || tellsOfRefusal(state.data));
  if (!isKept) {
    if (!tellsOfRefusal(data)) return { activeErrorNoticeId: modalId, data };
    const before = tellsOfRefusal(state.data) ? state.data : undefined;
    // The notice of texts shows files too, and both show all else.
    const isShownByFirst = before?.lostTexts ? !data?.lostTexts : before?.lostFiles && !hasLostWork(data);
    return {
      activeErrorNoticeId: isShownByFirst ? state.activeErrorNoticeId : modalId,
      data: {
        ...data,
        isBoardFull: data?.isBoardFull,
        lostTexts: joinTexts(before?.lostTexts, data?.lostTexts),
        lostFiles: join(before?.lostFiles, data?.lostFiles),
        areStrokesKept: before?.areStrokesKept || data?.areStrokesKept,
        lostEdits:
          before?.lostEdits || data?.lostEdits ? union(before?.lostEdits ?? [], data?.lostEdits ?? []) : undefined,
      },
    };
  }
  return state;
}

export function errorModalReducer(state: ErrorModalState = NO_NOTICE, action: ErrorModalAction): ErrorModalState {
  switch (action.type) {
    case ErrorModalActionType.ERROR_MODAL_OPEN: {
      const opened = openNotice(state, action);
      // Whichever notice came first, the address of a board that failed is left when the last one is closed.
      const isBoardFailure = state.data?.isBoardFailure || action.data?.isBoardFailure;
      return isBoardFailure ? { ...opened, data: { ...opened.data, isBoardFailure } } : opened;
    }
    case ErrorModalActionType.ERROR_MODAL_CLOSE:
      return NO_NOTICE;
    default:
      return state;
  }
}
