import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { SERVER_TYPE } from '#common/config/configConstants.ts';
import type { ElementDiffUpdateAction, ElementDuplicateContentsAction } from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_DIFF_UPDATE,
  ELEMENT_DUPLICATE_CONTENTS,
  ELEMENT_UPDATE,
  ElementUpdateType,
} from '#common/elements/elementConstants.ts';
import { isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { BOARD_ERROR, ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { canSave, canWrite } from '#common/permissions/permissionUtil.ts';
import { getCompletedTable } from '#common/table/tableExcerpt.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { pluralise } from '#common/utils/stringUtil.ts';
import { DAY, HOUR } from '#common/utils/timeUtil.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { closeErrorNotice, openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { getActiveErrorNoticeId } from '../../components/error/errorNoticeSelector.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isDebugEnabled } from '../../debug/debugUtil.ts';
import { deleteElement } from '../../element/actions/elementCreateActions.ts';
import { mapElementUpdates } from '../../element/actions/mapElementUpdates.ts';
import { finishEditingElement, startEditingElement } from '../../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingState } from '../../element/editing/currentlyEditingSelector.ts';
import { fetchElements } from '../../element/elementService.ts';
import { elementGraphSelector } from '../../element/selectors/elementGraphSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getClientConfig } from '../getClientConfig.ts';
import { getUnconstrainedPermissions } from '../permissions/permissionsSelector.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../undoRedo/undoRedoConstants.ts';
import { isSelectionAction } from './actionChannels.ts';
import { socketClocksChanged, socketStorageChanged } from './socketActions.ts';
import { selectSocketConnection } from './socketConnectionSelector.ts';
import { SocketErrorNoticeId } from './socketConstants.ts';
import type { Emission } from './socketSendBuffer.ts';

const SERVICE_IS_AHEAD_CODE = 'IGNORE_CHANGE';

export const openSocketErrorNotice =
  (code: SocketErrorNoticeId, message: string, action?: AppAction): AppThunk =>
  (dispatch, getState) => {
    const data = { error: { code, message }, boardId: getCurrentBoardId(getState()), ...(action && { action }) };
    dispatch(openErrorNotice({ errorNoticeId: code, data }));
  };

const showNoticeWhile =
  (isDue: boolean, code: SocketErrorNoticeId, message: string): AppThunk =>
  (dispatch, getState) => {
    if (isDue) dispatch(openSocketErrorNotice(code, message));
    else if (getActiveErrorNoticeId(getState()) === code) dispatch(closeErrorNotice());
  };

/** The user is told once, however many edits have to wait, and until all of them are stored. */
export const noteStorage =
  (isFull: boolean): AppThunk =>
  (dispatch, getState) => {
    if (selectSocketConnection(getState()).get('isStorageFull') === isFull) return;
    dispatch(socketStorageChanged(isFull));
    dispatch(showNoticeWhile(isFull, SocketErrorNoticeId.INSUFFICIENT_STORAGE, 'The service cannot store anything'));
  };

const describeGap = (gap: number) => {
  const [unit, count] = gap < 2 * DAY ? ['hour', Math.round(gap / HOUR)] : ['day', Math.round(gap / DAY)];
  return `${count} ${pluralise(unit, count)}`;
};

/** `gap`: how far the clocks of this device and of the service are apart, in ms, when that keeps edits waiting. */
export const noteClocks =
  (gap?: number): AppThunk =>
  (dispatch, getState) => {
    const areApart = gap !== undefined;
    if (selectSocketConnection(getState()).get('areClocksApart') === areApart) return;
    dispatch(socketClocksChanged(areApart));
    const message = `The clocks of this device and of the service are ${describeGap(gap ?? 0)} apart.`;
    dispatch(showNoticeWhile(areApart, SocketErrorNoticeId.CLOCKS_APART, message));
  };

/** Who may write but not save: the edits are meant to stay in the window. */
export function isTryingOut(state: RootState) {
  const permissions = getUnconstrainedPermissions(state);
  return canWrite(permissions) && !canSave(permissions);
}

export const reportMissingChannels =
  (action: AppAction): AppThunk =>
  (dispatch, getState) => {
    // What a mere reader selects is nobody's business, and no failure.
    if (flattenBatch(action).every(isSelectionAction)) return;
    if (isTryingOut(getState())) return;

    const message = 'Action cannot be sent as no valid channels were found';
    manuallyReportError({ errorMessage: `socketClient: ${message}`, custom: { actionType: action.type }, getState });
    if (isDebugEnabled() || getClientConfig().serverType !== SERVER_TYPE.production) {
      dispatch(openSocketErrorNotice(SocketErrorNoticeId.NO_CHANNELS, message));
    }
  };

const reportDiffError = (message: string, elementId: string, error?: unknown) =>
  manuallyReportError({
    errorMessage: `handleSocketErrors - handleDiffUpdateError: ${message}`,
    custom: { elementId },
    error,
  });

const takeNewerText =
  (id: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    reportDiffError('An ELEMENT_DIFF_UPDATE errored because the server is ahead of the client', id);
    // An open editor takes no text from outside, so it is closed until the newer one is here.
    const { id: editedId, editorId, editorKey } = getCurrentlyEditingState(getState()).toJS();
    dispatch(finishEditingElement(id));
    try {
      await dispatch(fetchElements({ elementIds: [id], force: true }));
      return true;
    } catch (error) {
      reportDiffError('Unable to fetch the newer text', id, error);
      return false;
    } finally {
      if (editedId === id) dispatch(startEditingElement({ id, editorId, editorKey, canUndo: false }));
    }
  };

export const isRefusedDiff = (answer: SocketAcknowledgement) =>
  Boolean(answer.error) && answer.name === ELEMENT_ERROR.DIFF_UPDATE_ERROR;

/**
 * What is sent in the place of a difference that did not fit. It does not come from the store,
 * which by now may hold somebody else's text or table, or after a restart none at all.
 */
export function getWholeEmission(answer: SocketAcknowledgement, emission: Emission) {
  if (!isRefusedDiff(answer) || answer.code || emission.isWhole) return undefined;
  if (isAction<ElementDiffUpdateAction>(emission, ELEMENT_DIFF_UPDATE) && emission.wholeText) {
    const { id, meta, isCloneUpdate, cloneId, wholeText, wholeTextBases, changes: _difference, ...envelope } = emission;
    const updateType = ElementUpdateType.DIFF_UPDATE_ERROR_RECOVERY;
    const update = {
      id,
      meta,
      isCloneUpdate,
      cloneId,
      updateType,
      changes: { textContent: wholeText },
      textBases: wholeTextBases,
    };
    return { ...envelope, type: ELEMENT_UPDATE, updates: [update], isWhole: true };
  }
  const whole = mapElementUpdates(emission, ({ tableEdit, ...update }) =>
    tableEdit ? { ...update, changes: { ...update.changes, tableContent: getCompletedTable(tableEdit) } } : update,
  );
  return { ...whole, isWhole: true } as Emission;
}

/** A to-do list without a to-do is of no use. Other copies have at least a title of their own. */
const deleteUnfilledTaskLists =
  ({ elements }: ElementDuplicateContentsAction): AppThunk =>
  (dispatch, getState) => {
    for (const { newElementId: id } of elements) {
      const isUnfilled = isTaskList(getElements(getState()).get(id)) && !elementGraphSelector(getState())[id];
      if (isUnfilled) dispatch(deleteElement({ id, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }));
    }
  };

/** Answers whether the refusal has been dealt with, so that the user need not hear of it. Never rejects. */
export const handleSocketErrors =
  (answer: SocketAcknowledgement, action: AppAction): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const { status = 500 } = answer;
    // Nothing is lost. Whoever follows a notification to a board that is closed by now is told so by the board's own refusal.
    if (flattenBatch(action).every(isSelectionAction)) return true;
    if (isAction<ElementDuplicateContentsAction>(action, ELEMENT_DUPLICATE_CONTENTS) && status < 500) {
      dispatch(deleteUnfilledTaskLists(action));
      const errorNoticeId = answer.code === BOARD_ERROR.FULL ? BOARD_ERROR.FULL : ELEMENT_ERROR.DUPLICATION_FAILED;
      dispatch(openErrorNotice({ errorNoticeId }));
      return true;
    }
    return (
      isRefusedDiff(answer) &&
      answer.code === SERVICE_IS_AHEAD_CODE &&
      isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE) &&
      dispatch(takeNewerText(action.id))
    );
  };
