/*
 * Shows a registered user by display name and anybody else by email address, with a class of its
 * own for each case.
 */
import { getUserEmail, isRegisteredUser, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import { getDisplayName } from '../../user/userUtil.ts';
import './UserName.scss';

export const UserName = ({ user }: { user: MaybeUser }) =>
  isRegisteredUser(user) ? (
    <div className="UserName">
      <span className="name">{getDisplayName(user)}</span>
    </div>
  ) : (
    <div className="UserName email">{getUserEmail(user)}</div>
  );
