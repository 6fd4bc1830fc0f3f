import { type ReactNode, useEffect } from 'react';
import { Link } from '#client/routing/Link.tsx';
import { navigateToRegisterTerms } from '#client/routing/navigationActions.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { SocialSignInButtons } from '../../social/SocialSignInButtons.tsx';
import { AuthModal, type AuthScreenProps } from '../AuthModal.tsx';
import { LoadableLogin } from '../login/LoadableLogin.ts';
import { useLeaveIfSignedIn } from '../useLeaveIfSignedIn.ts';
import { RegisterForm } from './RegisterForm.tsx';

type RegisterProps = AuthScreenProps & { className?: string; heading?: ReactNode };

export function Register({ location, route, close, className, heading = <h1>Sign up to Quorvine</h1> }: RegisterProps) {
  const dispatch = useAppDispatch();
  const signUpWith = (provider: string) =>
    dispatch(navigateToRegisterTerms({ ...location.query, [ROUTE_QUERY_KEYS.SIGN_UP_PROVIDER]: provider }));

  useEffect(() => {
    LoadableLogin.preload();
  }, []);

  if (useLeaveIfSignedIn()) return null;

  return (
    <AuthModal
      location={location}
      route={route}
      close={close}
      className={classNames('Register', className)}
      heading={heading}
    >
      <section>
        <RegisterForm query={location.query} />
      </section>
      <SocialSignInButtons verb="Sign up" onChoose={signUpWith} />
      <p className="other-way-in">
        Already have an account? <Link to={`/${route.loginPath ?? 'login'}${location.search}`}>Log in</Link>
      </p>
    </AuthModal>
  );
}
