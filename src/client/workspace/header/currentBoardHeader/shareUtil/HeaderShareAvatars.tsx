import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { fetchUsersById } from '#client/user/userService.ts';
import { BoardEditorAvatars } from './BoardEditorAvatars.tsx';
import { currentBoardEditorsAvatarInfoSelector, currentBoardEditorUserIdsSelector } from './boardAvatarsSelector.ts';
import './HeaderShareAvatars.scss';

/** The people who share the current board. Those who are here now have a ring. */
export function HeaderShareAvatars({ userAvatarLimit }: { userAvatarLimit?: number }) {
  const dispatch = useAppDispatch();
  const users = useAppSelector(currentBoardEditorsAvatarInfoSelector);
  const editorIds = useAppSelector(currentBoardEditorUserIdsSelector);

  useEffect(() => {
    dispatch(fetchUsersById(editorIds));
  }, [dispatch, editorIds]);

  return <BoardEditorAvatars className="HeaderShareAvatars" users={users} userAvatarLimit={userAvatarLimit} />;
}
