import { OUTBOX_PAGE } from '#common/api/mailApi.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import './OutboxHint.scss';

/** Stands below "sent": without a mail server nobody is to wait for the mail, or to take it for private. */
export function OutboxHint() {
  const { apiRoot, hasMailServer, hasOutbox } = getClientConfig();
  if (!apiRoot || hasMailServer) return null;
  if (!hasOutbox) return <p className="OutboxHint">This service delivers no emails.</p>;

  return (
    <p className="OutboxHint">
      This service delivers no emails. Whoever runs it can read them in its{' '}
      <a href={apiRoot + OUTBOX_PAGE} target="_blank" rel="noopener noreferrer">
        outbox
      </a>
      .
    </p>
  );
}
