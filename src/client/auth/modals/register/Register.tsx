import { type ReactNode, useEffect } from 'react';
import { Link } from '../../../routing/Link.tsx';
import { classNames } from '../../../utils/classNames.ts';
import { AuthModal, type AuthScreenProps } from '../AuthModal.tsx';
import { LoadableLogin } from '../loadableAuthViews.ts';
import { useLeaveIfSignedIn } from '../useLeaveIfSignedIn.ts';
import { RegisterForm } from './RegisterForm.tsx';

type RegisterProps = AuthScreenProps & { className?: string; heading?: ReactNode };

export function Register({ location, route, close, className, heading = <h1>Sign up to Quorvine</h1> }: RegisterProps) {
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
      <p className="other-way-in">
        Already have an account? <Link to={`/${route.loginPath ?? 'login'}${location.search}`}>Log in</Link>
      </p>
    </AuthModal>
  );
}
