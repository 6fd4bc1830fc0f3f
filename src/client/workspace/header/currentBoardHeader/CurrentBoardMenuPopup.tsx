import { useState } from 'react';
import { Button } from '../../../components/buttons/Button.tsx';
import { PrimaryErrorMessage } from '../../../components/form/FormPrimaryMessage.tsx';
import { closePopup } from '../../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../../components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { Link } from '../../../routing/Link.tsx';
import { fillPath } from '../../../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../../../routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { canLeaveCurrentBoard, leaveCurrentBoard } from './sharing/leaveBoardActions.ts';
import { describeSharingFailure } from './sharing/sharingService.ts';

function LeaveBoardButton() {
  const dispatch = useAppDispatch();
  const [failure, setFailure] = useState<string>();

  async function leave() {
    if (!window.confirm('Are you sure you want to leave this board?')) return;
    await dispatch(leaveCurrentBoard()).catch((error) => setFailure(describeSharingFailure(error)));
  }

  return (
    <>
      <Button onClick={leave}>Leave this board</Button>
      <PrimaryErrorMessage show={Boolean(failure)} message={failure} />
    </>
  );
}

export function CurrentBoardMenuPopup() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getCurrentBoardId) ?? '';
  const canLeave = useAppSelector(canLeaveCurrentBoard);

  return (
    <>
      {canLeave && <LeaveBoardButton />}
      <Link
        className="Button"
        to={fillPath(ROUTE_PATHS.REPORT_CONTENT, { boardId })}
        onClick={() => dispatch(closePopup(PopupId.CURRENT_BOARD_MENU))}
      >
        Report inappropriate content
      </Link>
    </>
  );
}
