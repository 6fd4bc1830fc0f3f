import { UNSUBSCRIBE_PAGE } from '#common/api/accountApi.ts';
import { isSameSecret } from '../sessions/isSameSecret.ts';
import type { Signer } from '../sessions/signer.ts';

/** A link is good for one address and one category of mail, and never expires. */
export function createUnsubscribeLinks(signer: Signer) {
  const sign = (email: string, category: number) => signer.stamp('unsubscribe', `${category} ${email}`);

  return {
    getPath: (email: string, category: number) =>
      `${UNSUBSCRIBE_PAGE}?${new URLSearchParams({ email, type: String(category), signature: sign(email, category) })}`,

    isSigned: (email: string, category: number, signature: string) => isSameSecret(signature, sign(email, category)),
  };
}
