/*
 * Offers the ways on when the invited address already has an account: logging in, choosing a new
 * password, or signing up with another address. Both links remember the invited address through
 * setTypedEmail, so the form they lead to can start with it.
 */
import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { Link } from '#client/routing/Link.tsx';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { setTypedEmail } from '../../typedEmail.ts';
import { AccountScreen } from '../AccountScreen.tsx';

/**
 * search is appended to both link targets, so the query string the caller passes goes along.
 * onSignUp leaves it to the caller to bring up the sign-up form.
 */
type InvitedAccountProps = { email: string; search: string; onSignUp: () => void };

/** Stands in place of the sign-up form when somebody has signed up with the invited address, who may be a stranger. */
export const InvitedAccount = ({ email, search, onSignUp }: InvitedAccountProps) => (
  <AccountScreen heading="You are invited">
    <p>
      There is an account with <b>{email}</b> already. Log in with it to accept the invitation.
    </p>
    <Link
      className="Button StyledButton primary full-width"
      to={ROUTE_PATHS.LOGIN + search}
      onClick={() => setTypedEmail(email)}
    >
      Log in
    </Link>
    <p>
      If you did not make that account, or don't know its password,{' '}
      <Link to={ROUTE_PATHS.FORGOTTEN_PASSWORD + search} onClick={() => setTypedEmail(email)}>
        choose a new password
      </Link>
      . Everybody else is then logged out of it.
    </p>
    <p className="other-way-in">
      <LinkButton onClick={onSignUp}>Sign up with another address</LinkButton>
    </p>
  </AccountScreen>
);
