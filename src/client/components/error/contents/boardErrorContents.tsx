import { useAppSelector } from '#client/store/storeHooks.ts';
import { isCurrentUserAvailable, isCurrentUserEmailVerified } from '#client/user/currentUserSelector.ts';
import { OutboxHint } from '../../emailVerification/OutboxHint.tsx';
import { ResendVerificationLine } from '../../emailVerification/ResendVerificationLine.tsx';
import { AccessDeniedActions } from './AccessDeniedActions.tsx';
import { AccountActions, type ErrorContentProps, SupportSection, useWhenFirstShown } from './errorContentParts.tsx';

/** The user did not ask for a board that was only restored from the last visit, and need not hear of its failure. */
function useCloseWhenRestored({ isRestored, close }: ErrorContentProps) {
  useWhenFirstShown(() => {
    if (isRestored) close?.();
  });
}

export function BoardAccessDeniedErrorContent(props: ErrorContentProps) {
  useCloseWhenRestored(props);
  const mayAwaitVerification = useAppSelector(
    (state) => isCurrentUserAvailable(state) && !isCurrentUserEmailVerified(state),
  );
  return (
    <>
      <h2>You don't have permission to view this board</h2>
      {mayAwaitVerification ? (
        <>
          <p>
            If it was shared with your email address, please verify the address first. The board then opens by itself.
          </p>
          <OutboxHint />
          <ResendVerificationLine />
        </>
      ) : (
        <p>Its owner can share it with you.</p>
      )}
      <AccessDeniedActions />
    </>
  );
}

export function BoardSimpleErrorContent(props: ErrorContentProps) {
  useCloseWhenRestored(props);
  return (
    <>
      <h2>{props.error?.message}</h2>
      <p>Sorry, the board you're trying to access no longer exists.</p>
      <AccountActions />
    </>
  );
}

export const CanvasSizeErrorContent = ({ error }: ErrorContentProps) => (
  <>
    <h2>{String(error?.friendlyMessage || "The canvas can't grow this far")}</h2>
    {typeof error?.tip === 'string' && <p>{error.tip}</p>}
    <SupportSection />
  </>
);
