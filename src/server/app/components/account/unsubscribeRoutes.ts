/*
 * Clears one kind of mail from the preferences of whoever owns an address. A valid link signature
 * is enough, and so is being signed in with that address. The accounts found are updated one by
 * one, and their own windows get the new settings.
 */
import { compact } from 'es-toolkit';
import { EMAIL_PREFERENCES_ROUTE } from '#common/api/accountApi.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { getCommunicationPreferences } from '#common/users/utils/userPropertyUtils.ts';
import { readNumber, readText } from '../../http/input.ts';
import { badRequest, forbidden } from '../../http/refusals.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { readEmail } from '../auth/registration.ts';
import { tellOwnWindows } from '../users/tellOwnWindows.ts';

export function unsubscribe(call: GuestCall) {
  const { body, user: caller, users, unsubscribeLinks } = call;
  const email = readEmail(body);
  const category = Object.values(COMMUNICATION_PREFERENCES).find((bit) => bit === readNumber(body, 'unsubscribeType'));
  if (!category) throw badRequest('There is no such kind of email.');

  const isSigned = unsubscribeLinks.isSigned(email, category, readText(body, 'signature') ?? '');
  // A guest has no email to compare, so without a valid signature a guest ends here.
  if (!isSigned && caller?.email !== email) throw forbidden('This link is not valid.');

  // An address that has been given up gets no mail anyway. Whoever has only signed up with one ends no invitations to it.
  for (const user of compact([users.getByEmail(email), isSigned && users.getInvited(email)])) {
    // Clears just the one bit: preferences 7 without category 2 become 5, and a second click
    // leaves 5.
    const settings = { emailPreferences: getCommunicationPreferences(user, 'emailPreferences') & ~category };
    users.update(user._id, { settings: { ...user.settings, ...settings } });
    tellOwnWindows(call, user._id, { settings });
  }
  return {};
}

export const unsubscribeRoutes: Route[] = [
  { method: 'PUT', path: EMAIL_PREFERENCES_ROUTE, access: 'open', handle: unsubscribe },
];
