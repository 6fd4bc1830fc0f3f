import { useEffect, useState } from 'react';
import { AccountModal } from '../../../auth/modals/AccountModal.tsx';
import { Link } from '../../../routing/Link.tsx';
import type { RouteViewProps } from '../../../routing/matchRoutes.ts';
import { navigateToUrl } from '../../../routing/navigationActions.ts';
import { ROUTE_PATHS } from '../../../routing/routePaths.ts';
import { useAppDispatch } from '../../../store/storeHooks.ts';
import { EMAIL_PREFERENCE_UNSUBSCRIBE_DESCRIPTIONS } from '../accountConstants.ts';
import { updateEmailPreferences } from '../accountService.ts';

const HEADINGS = { pending: 'Unsubscribing…', done: 'Unsubscribe successful', failed: "We couldn't unsubscribe you" };

export function EmailUnsubscribeModal({ location }: Pick<RouteViewProps, 'location'>) {
  const dispatch = useAppDispatch();
  const [status, setStatus] = useState<keyof typeof HEADINGS>('pending');
  const { email, type, signature } = location.query;
  const unsubscribeType = Number(type);
  const description = EMAIL_PREFERENCE_UNSUBSCRIBE_DESCRIPTIONS[unsubscribeType];

  useEffect(() => {
    if (!email || !description) return dispatch(navigateToUrl(ROUTE_PATHS.ACCOUNT_NOTIFICATIONS, { replaceUrl: true }));

    updateEmailPreferences({ email, unsubscribeType, signature }).then(
      () => setStatus('done'),
      () => setStatus('failed'),
    );
  }, [dispatch, email, description, unsubscribeType, signature]);

  return (
    <AccountModal heading={HEADINGS[status]} icon={status === 'done' ? 'green-tick' : undefined}>
      {status === 'done' && <p className="notification-description">We'll stop sending you {description}</p>}
      {status === 'failed' && <p>Please try the link again, or switch these emails off in your settings.</p>}
      <p className="other-way-in">
        <Link to={ROUTE_PATHS.ACCOUNT_NOTIFICATIONS}>Edit your notification preferences</Link>
      </p>
    </AccountModal>
  );
}
