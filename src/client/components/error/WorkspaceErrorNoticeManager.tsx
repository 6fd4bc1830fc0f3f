import { useEffect } from 'react';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { ROUTE_PATHS } from '../../routing/routePaths.ts';
import { useLocation, useParams } from '../../routing/routerHooks.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { MobileComponentSwitch } from '../../structural/MobileComponentSwitch.tsx';
import { selectIsSocketReconnected } from '../../utils/socket/socketConnectionSelector.ts';
import {
  dismissErrorNotice,
  fetchedCurrentBoardErrorSelector,
  getAdmittedBoardId,
  handleBoardFailure,
  openAdmittedBoard,
  retryRefusedBoard,
} from './boardFailureActions.ts';
import { DesktopErrorModal } from './DesktopErrorModal.tsx';
import { closeErrorNotice } from './errorNoticeActions.ts';
import { getActiveErrorNoticeId, getErrorNoticeData, hasLostWork } from './errorNoticeSelector.ts';
import { getErrorNoticeContent } from './getErrorNoticeContent.ts';

const ErrorNoticeView = MobileComponentSwitch(
  DesktopErrorModal,
  lazyView(() => import('./MobileErrorSheet.tsx'), 'MobileErrorSheet'),
);

/** Lost work stands nowhere else, so only its reader closes the notice. */
const closeOpenNotice = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  if (getActiveErrorNoticeId(state) && !hasLostWork(getErrorNoticeData(state))) dispatch(closeErrorNotice());
};

/**
 * Correcting a board's address is no leaving, and neither is the step from "/" to the board, or that out of a document on
 * it.
 */
function useCloseNoticeOnLeaving() {
  const dispatch = useAppDispatch();
  const { pathname } = useLocation();
  const boardId = useAppSelector(getCurrentBoardId);
  const { currentBoardId, elementId } = useParams();
  const place = currentBoardId ?? (elementId && boardId) ?? pathname;

  useEffect(() => (place === ROUTE_PATHS.ROOT ? undefined : () => dispatch(closeOpenNotice())), [dispatch, place]);
}

/** Shows the open notice, and opens one when the current board cannot be fetched. */
export function WorkspaceErrorNoticeManager() {
  const dispatch = useAppDispatch();
  const boardError = useAppSelector(fetchedCurrentBoardErrorSelector);
  const admittedBoardId = useAppSelector(getAdmittedBoardId);
  const isReconnected = useAppSelector(selectIsSocketReconnected);
  const noticeId = useAppSelector(getActiveErrorNoticeId);
  const noticeData = useAppSelector(getErrorNoticeData);

  useCloseNoticeOnLeaving();

  useEffect(() => {
    if (boardError) dispatch(handleBoardFailure(boardError));
  }, [dispatch, boardError]);

  useEffect(() => {
    if (isReconnected) dispatch(retryRefusedBoard());
  }, [dispatch, isReconnected]);

  useEffect(() => {
    if (admittedBoardId) dispatch(openAdmittedBoard(admittedBoardId));
  }, [dispatch, admittedBoardId]);

  return (
    <ErrorNoticeView
      errorNoticeContent={getErrorNoticeContent(noticeId)}
      errorNoticeData={noticeData}
      close={() => dispatch(dismissErrorNotice())}
    />
  );
}
