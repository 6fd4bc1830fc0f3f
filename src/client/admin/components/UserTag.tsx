import { getFullName, getUserEmail, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import { SimpleUserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { UserName } from '../../components/userAvatar/UserName.tsx';
import { Link } from '../../routing/Link.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useFetchUsersOnMount } from '../../user/fetchUsers/useFetchUsersOnMount.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { getAdminPath } from '../adminPaths.ts';

type UserTagProps = { user: MaybeUser; userId: string; avatarSize?: number; showEmail?: boolean };

export function UserTag({ user, userId, avatarSize = 40, showEmail = true }: UserTagProps) {
  const name = getFullName(user);
  return (
    <div className="UserTag">
      <SimpleUserAvatar user={user} size={avatarSize} />
      <div className="name-container">
        {user ? <UserName user={user} /> : userId}
        {name && showEmail && <div className="email">{getUserEmail(user)}</div>}
      </div>
    </div>
  );
}

export const AdminDashboardUserLink = ({ className, ...props }: UserTagProps & { className?: string }) => (
  <Link className={classNames('AdminDashboardUserLink', className)} to={getAdminPath('users', props.userId)}>
    <UserTag {...props} />
  </Link>
);

/** Shows the bare id until the user's record has come. */
export function AdminDashboardUserFetchLink({ userId }: { userId: string }) {
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, { userId }));
  useFetchUsersOnMount([userId]);
  return (
    <AdminDashboardUserLink
      className="AdminDashboardUserFetchLink"
      user={user}
      userId={userId}
      avatarSize={24}
      showEmail={false}
    />
  );
}
