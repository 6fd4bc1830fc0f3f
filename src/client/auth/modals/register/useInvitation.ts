import { useEffect, useState } from 'react';
import { getResponseStatusCode } from '#client/utils/errorUtil.ts';
import { fetchInvitationEmail } from '../../authActions.ts';

/** `isVoid`: the code is unknown, used or too old. */
type Invitation = { email?: string; isVoid?: boolean };

/** Empty until the service has answered. */
export function useInvitation(inviteCode: string | undefined): Invitation {
  const [byCode, setByCode] = useState<ReadonlyMap<string | undefined, Invitation>>(new Map());

  useEffect(() => {
    if (!inviteCode) return;
    fetchInvitationEmail(inviteCode)
      .then(
        (email) => ({ email }),
        (error) => ({ isVoid: getResponseStatusCode(error) === 404 }),
      )
      .then((invitation) => setByCode((known) => new Map(known).set(inviteCode, invitation)));
  }, [inviteCode]);

  return byCode.get(inviteCode) ?? {};
}
