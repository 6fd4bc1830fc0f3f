import { OUTBOX_PAGE } from '#common/api/mailApi.ts';
import { isLoopbackHost } from '#common/utils/loopback.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import { NewWindowLink } from './NewWindowLink.tsx';

/** A service on this computer delivers no mail, so whoever waits for one is told where it is. */
export function OutboxHint() {
  const { apiRoot } = getClientConfig();
  if (!apiRoot || !isLoopbackHost(new URL(apiRoot).hostname)) return null;

  return (
    <p className="OutboxHint secondary-text">
      On this computer, emails are kept in the <NewWindowLink href={apiRoot + OUTBOX_PAGE}>outbox</NewWindowLink>.
    </p>
  );
}
