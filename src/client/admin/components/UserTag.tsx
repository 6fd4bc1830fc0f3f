import { getFullName, getUserEmail, isRegisteredUser, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import { SimpleUserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { UserName } from '../../components/userAvatar/UserName.tsx';
import { Link } from '../../routing/Link.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useFetchUsersOnMount } from '../../user/fetchUsers/useFetchUsersOnMount.ts';
import { getUserFromUserIdSelector } from '../../user/usersSelector.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { getAdminPath } from '../adminPaths.ts';

type TagOptions = { avatarSize?: number; showEmail?: boolean };
type UserTagProps = TagOptions & { user: MaybeUser; userId: string };

/** Somebody without an account may have neither a name nor an address, so the id stands by. */
const UnregisteredName = ({ user, userId }: Pick<UserTagProps, 'user' | 'userId'>) => (
  <>
    <div className="UserName">{getDisplayName(user)}</div>
    <code>{userId}</code>
  </>
);

export function UserTag({ user, userId, avatarSize = 40, showEmail = true }: UserTagProps) {
  const isRegistered = isRegisteredUser(user);
  const email = getFullName(user) && getUserEmail(user);
  return (
    <div className="UserTag">
      <SimpleUserAvatar user={user} size={avatarSize} />
      <div className="name-container">
        {!user && userId}
        {user && (isRegistered ? <UserName user={user} /> : <UnregisteredName user={user} userId={userId} />)}
        {isRegistered && showEmail && email && <div className="email">{email}</div>}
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
export function AdminDashboardUserFetchLink({ userId, ...options }: TagOptions & { userId: string }) {
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, { userId }));
  useFetchUsersOnMount([userId]);
  return (
    <AdminDashboardUserLink
      className="AdminDashboardUserFetchLink"
      user={user}
      userId={userId}
      avatarSize={30}
      {...options}
    />
  );
}
