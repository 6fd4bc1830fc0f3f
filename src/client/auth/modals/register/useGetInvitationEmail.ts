import { noop } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { fetchInvitationEmail } from '../../authActions.ts';

/** Nothing until the service has answered, and nothing for a code that it does not know. */
export function useGetInvitationEmail(inviteCode: string | undefined) {
  const [emailsByCode, setEmailsByCode] = useState<ReadonlyMap<string, string>>(new Map());

  useEffect(() => {
    if (!inviteCode) return;
    fetchInvitationEmail(inviteCode).then(
      (email) => setEmailsByCode((known) => new Map(known).set(inviteCode, email)),
      noop,
    );
  }, [inviteCode]);

  return inviteCode ? emailsByCode.get(inviteCode) : undefined;
}
