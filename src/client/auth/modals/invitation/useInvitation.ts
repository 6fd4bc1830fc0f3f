/*
 * Looks up an invitation by its code and gives the answer, or the reason for a failure, in one
 * object.
 */
import { useEffect, useState } from 'react';
import { describeFailure, getResponseStatusCode } from '#client/utils/errorUtil.ts';
import type { InvitationResponse } from '#common/api/authApi.ts';
import { fetchInvitation } from '../../authActions.ts';

/** `isVoid`: the code is unknown, used or too old. */
export type Invitation = Partial<InvitationResponse> & { isVoid?: boolean; failure?: string };

/** Empty until the service has answered. */
export function useInvitation(inviteCode: string | undefined): Invitation {
  // Answers are kept by code, so a changed code never shows the invitation of the previous one,
  // and a late answer is filed under the code it belongs to.
  const [byCode, setByCode] = useState<ReadonlyMap<string | undefined, Invitation>>(new Map());

  useEffect(() => {
    if (!inviteCode) return;
    // The catch comes before the "then", so a failure is stored like an answer and ends the
    // waiting. The map is copied because React ignores a state that is the same object.
    fetchInvitation(inviteCode)
      .catch((error) => ({
        isVoid: getResponseStatusCode(error) === 404,
        failure: describeFailure(error, 'Something went wrong. Please try the link again.'),
      }))
      .then((invitation) => setByCode((known) => new Map(known).set(inviteCode, invitation)));
  }, [inviteCode]);

  return byCode.get(inviteCode) ?? {};
}
