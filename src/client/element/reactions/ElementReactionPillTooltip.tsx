import { formatNameList, pluralise } from '#common/utils/stringUtil.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { useFetchUsersOnMount } from '../../user/fetchUsers/useFetchUsersOnMount.ts';
import { getUsers } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';

const REACTION_TOOLTIP_MAX_NAMES = 6;

function shorten(names: string[]) {
  const rest = names.length - REACTION_TOOLTIP_MAX_NAMES;
  return rest > 0 ? [...names.slice(0, -rest), `${rest} ${pluralise('other', rest)}`] : names;
}

export function ElementReactionPillTooltip({ userIds }: { userIds: string[] }) {
  const users = useAppSelector(getUsers);
  const currentUserId = useAppSelector(getCurrentUserId);
  const otherIds = userIds.filter((id) => id !== currentUserId);
  useFetchUsersOnMount(otherIds.filter((id) => !users.has(id)));

  const names = otherIds.map((id) => getDisplayName(users.get(id)));
  return (
    <span className="ElementReactionPillTooltip">
      <b>{formatNameList(shorten(userIds.includes(currentUserId) ? ['You', ...names] : names))}</b> reacted
    </span>
  );
}
