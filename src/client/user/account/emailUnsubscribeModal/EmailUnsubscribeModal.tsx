/*
 * Handles an unsubscribe link: it takes the address, the type of email and the signature from the
 * query, asks for confirmation and then sends the request. `status` moves from asking to pending
 * and on to done or failed, and selects the heading and the text. A link that lacks an address or
 * a known type leads to the notification settings instead.
 */
import { useEffect, useState } from 'react';
import { AccountScreen } from '#client/auth/modals/AccountScreen.tsx';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Link } from '#client/routing/Link.tsx';
import type { RouteViewProps } from '#client/routing/matchRoutes.ts';
import { navigateToUrl } from '#client/routing/navigationActions.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { EMAIL_PREFERENCE_UNSUBSCRIBE_DESCRIPTIONS } from '../accountConstants.ts';
import { updateEmailPreferences } from '../accountService.ts';

/**
 * The keys also make up the type of `status`, so a new state can't be set without a heading here.
 */
const HEADINGS = {
  asking: 'Unsubscribe?',
  pending: 'Unsubscribing…',
  done: 'Unsubscribe successful',
  failed: "We couldn't unsubscribe you",
};

export function EmailUnsubscribeModal({ location }: Pick<RouteViewProps, 'location'>) {
  const dispatch = useAppDispatch();
  const [status, setStatus] = useState<keyof typeof HEADINGS>('asking');
  const { email = '', type, signature } = location.query;
  // A `type` that is missing or not a number becomes NaN, which finds no description and so makes
  // the link incomplete.
  const unsubscribeType = Number(type);
  const description = EMAIL_PREFERENCE_UNSUBSCRIBE_DESCRIPTIONS[unsubscribeType];

  const isComplete = Boolean(email && description);
  // Navigating is a side effect and has to wait until after the render. `replaceUrl` keeps the
  // incomplete link out of the history, where going back would land on it and redirect again.
  useEffect(() => {
    if (!isComplete) dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT_NOTIFICATIONS, { replaceUrl: true }));
  }, [dispatch, isComplete]);

  // Runs on a click, so merely opening the link unsubscribes nobody. Leaving 'asking' also removes
  // the button, which prevents a second request while the first is pending.
  function unsubscribe() {
    setStatus('pending');
    updateEmailPreferences({ email, unsubscribeType, signature }).then(
      () => setStatus('done'),
      () => setStatus('failed'),
    );
  }

  return (
    <AccountScreen
      className="EmailUnsubscribeModal"
      heading={HEADINGS[status]}
      icon={status === 'done' ? 'green-tick' : undefined}
    >
      {status === 'asking' && (
        <>
          <p>You will no longer get {description}.</p>
          <StyledButton className="primary full-width" autoFocus onClick={unsubscribe}>
            Unsubscribe
          </StyledButton>
        </>
      )}
      {status === 'done' && <p className="notification-description">We'll stop sending you {description}</p>}
      {status === 'failed' && <p>Please try the link again, or switch these emails off in your settings.</p>}
      <p className="other-way-in">
        <Link to={ROUTE_PATHS.ACCOUNT_NOTIFICATIONS}>Edit your notification preferences</Link>
      </p>
    </AccountScreen>
  );
}
