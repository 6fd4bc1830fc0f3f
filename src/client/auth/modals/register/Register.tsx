import { type ReactNode, useEffect, useState } from 'react';
import { Link } from '#client/routing/Link.tsx';
import { navigateToRegisterTerms } from '#client/routing/navigationActions.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import { classNames } from '#client/utils/classNames.ts';
import { SignedInPage } from '../../SignedInPage.tsx';
import { SocialSignUpButtons } from '../../social/SocialSignUpButtons.tsx';
import { AuthModal, type AuthScreenProps } from '../AuthModal.tsx';
import { AcceptInvitation } from '../invitation/AcceptInvitation.tsx';
import { InvitedAccount } from '../invitation/InvitedAccount.tsx';
import { useInvitation } from '../invitation/useInvitation.ts';
import { LoadableLogin } from '../login/LoadableLogin.ts';
import { useLeaveIfSignedIn } from '../useLeaveIfSignedIn.ts';
import { RegisterForm } from './RegisterForm.tsx';

type RegisterProps = AuthScreenProps & { className?: string; heading?: ReactNode };

function RegisterScreen({ location, route, close, className, heading = <h1>Sign up to Quorvine</h1> }: RegisterProps) {
  const dispatch = useAppDispatch();
  const invitation = useInvitation(location.query[ROUTE_QUERY_KEYS.INVITE_CODE]);
  const [usesOtherAddress, setUsesOtherAddress] = useState(false);
  const signUpWith = (provider: string) =>
    dispatch(navigateToRegisterTerms({ ...location.query, [ROUTE_QUERY_KEYS.SIGN_UP_PROVIDER]: provider }));

  useEffect(() => {
    LoadableLogin.preload();
  }, []);

  if (useLeaveIfSignedIn()) return null;
  if (invitation.hasAccount && invitation.email && !usesOtherAddress) {
    const { email } = invitation;
    return <InvitedAccount email={email} search={location.search} onSignUp={() => setUsesOtherAddress(true)} />;
  }

  return (
    <AuthModal
      location={location}
      route={route}
      close={close}
      className={classNames('Register', className)}
      heading={heading}
    >
      <section>
        <RegisterForm query={location.query} invitation={invitation} />
      </section>
      <SocialSignUpButtons onChoose={signUpWith} />
      <p className="other-way-in">
        Already have an account? <Link to={`/${route.loginPath ?? 'login'}${location.search}`}>Log in</Link>
      </p>
    </AuthModal>
  );
}

/** The links of invitations lead here, too. Whoever is logged in can accept them without the form. */
export function Register(props: RegisterProps) {
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const [hasArrivedSignedIn] = useState(!isGuest);
  const inviteCode = props.location.query[ROUTE_QUERY_KEYS.INVITE_CODE];
  if (!inviteCode || !hasArrivedSignedIn) return <RegisterScreen {...props} />;
  return (
    <SignedInPage>
      <AcceptInvitation inviteCode={inviteCode} />
    </SignedInPage>
  );
}
