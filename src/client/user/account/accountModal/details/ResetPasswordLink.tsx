import { setTypedEmail } from '#client/auth/typedEmail.ts';
import { Link } from '#client/routing/Link.tsx';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserEmail } from '#client/user/currentUserSelector.ts';

/** Leads to the form that mails a reset link, with the user's address filled in. */
export function ResetPasswordLink(props: { className: string; children: string }) {
  const email = useAppSelector(getCurrentUserEmail);
  return <Link {...props} to={ROUTE_PATHS.FORGOTTEN_PASSWORD} onClick={() => setTypedEmail(email)} />;
}
