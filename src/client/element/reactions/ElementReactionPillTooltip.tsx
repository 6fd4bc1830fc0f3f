import { useEffect, useState } from 'react';
import { formatNameList, pluralise } from '#common/utils/stringUtil.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { fetchUsersById } from '../../user/userService.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';

const REACTION_TOOLTIP_MAX_NAMES = 6;

function shorten(names: string[]) {
  const rest = names.length - REACTION_TOOLTIP_MAX_NAMES;
  return rest > 0 ? [...names.slice(0, -rest), `${rest} ${pluralise('other', rest)}`] : names;
}

export function ElementReactionPillTooltip({ userIds }: { userIds: string[] }) {
  const dispatch = useAppDispatch();
  const users = useAppSelector(getUsers);
  const currentUserId = useAppSelector(getCurrentUserId);
  const otherIds = userIds.filter((id) => id !== currentUserId);
  const [missingIds] = useState(() => otherIds.filter((id) => !users.has(id)));

  useEffect(() => {
    dispatch(fetchUsersById(missingIds));
  }, [missingIds, dispatch]);

  const names = otherIds.map((id) => getDisplayName(users.get(id)));
  return (
    <span className="ElementReactionPillTooltip">
      <b>{formatNameList(shorten(userIds.includes(currentUserId) ? ['You', ...names] : names))}</b> reacted
    </span>
  );
}
