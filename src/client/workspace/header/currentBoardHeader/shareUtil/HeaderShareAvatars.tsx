import { useEffect } from 'react';
import { UserAvatarGroup } from '../../../../components/userAvatar/UserAvatarGroup.tsx';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
import { fetchUsersById } from '../../../../user/userService.ts';
import { currentBoardEditorsAvatarInfoSelector, currentBoardEditorUserIdsSelector } from './boardAvatarsSelector.ts';
import './HeaderShareAvatars.scss';

const AVATAR_LIMIT = 5;
const AVATAR_SIZE = 28;
const TOOLTIP_DELAY = 100;

/** The people who share the current board. Those who are here now have a ring. */
export function HeaderShareAvatars({ limit = AVATAR_LIMIT }: { limit?: number }) {
  const dispatch = useAppDispatch();
  const users = useAppSelector(currentBoardEditorsAvatarInfoSelector);
  const editorIds = useAppSelector(currentBoardEditorUserIdsSelector);

  useEffect(() => {
    dispatch(fetchUsersById(editorIds));
  }, [dispatch, editorIds]);

  // The count of the rest takes a place of its own.
  const shownCount = users.length > limit ? limit - 1 : users.length;

  return (
    <UserAvatarGroup
      className="HeaderShareAvatars"
      users={users}
      limit={shownCount}
      hiddenUserCount={users.length - shownCount}
      size={AVATAR_SIZE}
      tooltipDelay={TOOLTIP_DELAY}
    />
  );
}
