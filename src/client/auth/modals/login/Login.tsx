import { Link } from '../../../routing/Link.tsx';
import { AuthModal, type AuthScreenProps } from '../AuthModal.tsx';
import { useLeaveIfSignedIn } from '../useLeaveIfSignedIn.ts';
import { LoginForm } from './LoginForm.tsx';

export function Login({ location, route, close }: AuthScreenProps) {
  if (useLeaveIfSignedIn()) return null;

  return (
    <AuthModal location={location} route={route} close={close} heading={<h1>Log in to Quorvine</h1>}>
      <section>
        <LoginForm />
      </section>
      <p className="other-way-in">
        Don't have an account? <Link to={`/${route.registerPath ?? 'register'}${location.search}`}>Sign up now</Link>
      </p>
    </AuthModal>
  );
}
