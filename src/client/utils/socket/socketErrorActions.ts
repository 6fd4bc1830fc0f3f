import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { SERVER_TYPE } from '#common/config/configConstants.ts';
import type { ElementDiffUpdateAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DIFF_UPDATE, ElementUpdateType } from '#common/elements/elementConstants.ts';
import { getTextContent, getVersionId } from '#common/elements/utils/elementPropertyUtils.ts';
import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import type { SocketAcknowledgement } from '#common/utils/socket/socketTypes.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isDebugEnabled } from '../../debug/debugUtil.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { finishEditingElement, startEditingElement } from '../../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingState } from '../../element/editing/currentlyEditingSelector.ts';
import { fetchElements } from '../../element/elementService.ts';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import { logger } from '../../logger/logger.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getClientConfig } from '../getClientConfig.ts';
import { isSelectionAction } from './actionChannels.ts';
import { SocketErrorNoticeId } from './socketConstants.ts';

const SERVICE_IS_AHEAD_CODE = 'IGNORE_CHANGE';

export const openSocketErrorNotice =
  (code: SocketErrorNoticeId, message: string, action?: AppAction): AppThunk =>
  (dispatch, getState) => {
    const data = { error: { code, message }, boardId: getCurrentBoardId(getState()), ...(action && { action }) };
    dispatch(openErrorNotice({ errorNoticeId: code, data }));
  };

export const reportMissingChannels =
  (action: AppAction): AppThunk =>
  (dispatch, getState) => {
    // What somebody selects who can only look is nobody's business, and no failure.
    if (flattenBatch(action).every(isSelectionAction)) return;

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
    // An open editor takes no text from outside.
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

const handleDiffUpdateErrorThunk =
  ({ code }: SocketAcknowledgement, { id, meta }: ElementDiffUpdateAction): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId: id });
    if (!element) {
      reportDiffError('Unable to find element to recover from diff update error', id);
      return false;
    }
    if (code === SERVICE_IS_AHEAD_CODE) return dispatch(takeNewerText(id));

    if (getVersionId(element) !== meta?.versionId) {
      logger.warn(
        'handleSocketErrors - handleDiffUpdateError: Received an error for an outdated version. Ignoring update.',
      );
      return true;
    }

    logger.warn('handleSocketErrors - handleDiffUpdateError: Reverting to a full element update');
    const changes = { textContent: getTextContent(element) };
    dispatch(updateElement({ id, changes, updateType: ElementUpdateType.DIFF_UPDATE_ERROR_RECOVERY }));
    return true;
  };

/** Answers whether the refusal has been dealt with, so that the user need not hear of it. Never rejects. */
export const handleSocketErrors =
  (answer: SocketAcknowledgement, action: AppAction): AppThunk<Promise<boolean>> =>
  async (dispatch) =>
    Boolean(answer.error) &&
    answer.name === ELEMENT_ERROR.DIFF_UPDATE_ERROR &&
    isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE) &&
    dispatch(handleDiffUpdateErrorThunk(answer, action));
