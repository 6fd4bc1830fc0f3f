/*
 * Catches the action that opens the error modal when it carries the edit that was refused, and
 * adds to its data before passing it on. Strokes found in that edit are put into drafts, filed
 * under the current user and the board they belong to. With strokes kept, the notice gets
 * `areStrokesKept`; otherwise it gets the names of the edited elements, if there are any. Other
 * actions pass through unchanged.
 */
import { compact, uniq } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { getElementDisplayName } from '#common/elements/elementRegistry.ts';
import { getElementType, getTextContent, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { type ErrorModalAction, ErrorModalActionType } from '../../components/error/errorModalActions.ts';
import { quoteWords } from '../../components/error/quoteWords.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppMiddleware, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getEditedElementIds } from '../../utils/socket/editedElementIds.ts';
import { getStrokesActions } from '../drawing/refusedStrokes.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getParentBoardId } from '../selectors/elementTraversalSelector.ts';
import { keepDraft } from './keepDraft.ts';

/** What an edit has changed, by the first words in it, or else by its kind. */
function listNames(state: RootState, refused: AppAction) {
  const elements = uniq(getEditedElementIds(refused)).map((id) => getElements(state).get(id));
  return compact(
    elements.map((element) => {
      // An empty title falls through to the text, which is trimmed so that mere spaces fall
      // through to the name of the kind.
      const words = getTitle(element) || getEditorJsonText(getTextContent(element)).trim();
      return words ? quoteWords(words) : getElementDisplayName(getElementType(element));
    }),
  );
}

type NoticeAction = Extract<ErrorModalAction, { type: typeof ErrorModalActionType.ERROR_MODAL_OPEN }>;

/**
 * Keeps the strokes of a refused edit until their author may draw there again. Of any other edit, the notice is to say what it
 * was about.
 */
export const refusedStrokesMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    // False for another action and undefined for a notice without one, so both take the early
    // return.
    const refused = isAction<NoticeAction>(action, ErrorModalActionType.ERROR_MODAL_OPEN) && action.data?.action;
    if (!refused) return next(action);
    const strokesActions = getStrokesActions(refused as AppAction);
    for (const refusedStrokes of strokesActions) {
      const draft = keepDraft();
      // An action with `updates` is filed by its first entry, whose board then decides for all of
      // them.
      const id = 'updates' in refusedStrokes ? refusedStrokes.updates[0].id : refusedStrokes.id;
      // The author may be on another board when the refusal arrives, so the element's own board
      // comes first.
      const boardId = getParentBoardId(getState(), id) ?? getCurrentBoardId(getState());
      if (boardId)
        draft.put({ userId: getCurrentUserId(getState()), boardId }, { kind: 'refusedStrokes', refusedStrokes });
      draft.release();
    }
    const names = listNames(getState(), refused as AppAction);
    // With neither strokes nor names this is false, and spreading false adds nothing to the data.
    const told = strokesActions.length > 0 ? { areStrokesKept: true } : names.length > 0 && { lostEdits: names };
    return next({ ...action, data: { ...action.data, ...told } });
  };
