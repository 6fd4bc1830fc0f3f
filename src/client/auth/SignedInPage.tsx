import { type ReactNode, useEffect } from 'react';
import { useAppDispatch } from '../store/storeHooks.ts';
import { initialiseCurrentUser } from '../user/currentUserInitialisation.ts';
import { AuthenticatedContainer } from './AuthenticatedContainer.tsx';

/** Keeps a page without a workspace, which would load the user's record, for signed-in users. */
export function SignedInPage({ children }: { children: ReactNode }) {
  const dispatch = useAppDispatch();
  useEffect(() => void dispatch(initialiseCurrentUser()), [dispatch]);
  return <AuthenticatedContainer>{children}</AuthenticatedContainer>;
}
