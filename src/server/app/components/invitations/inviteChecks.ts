import { MAX_INVITE_MESSAGE_LENGTH, MAX_INVITES_PER_REQUEST } from '#common/api/mailApi.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { EMAIL_FIELD, EMAIL_REGEX } from '#common/validation/validationConstants.ts';
import type { Database } from '#server/database/database.ts';
import { type Fields, readList, readText } from '../../http/input.ts';
import { forbidden } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';
import { createRateLimit, createUseTable } from '../../usage.ts';

const MAX_INVITES_PER_DAY = 200;

export const createInviteLimit = (db: Database) =>
  createRateLimit(
    MAX_INVITES_PER_DAY,
    DAY,
    `You can send up to ${MAX_INVITES_PER_DAY} invitations a day. Please try again tomorrow.`,
    { uses: createUseTable(db, 'invites') },
  );

const invalid = (field: string, message: string) => new ValidationError({ field, message });

/** `otherCount` people are named in the same request by other means than an address. */
export function readInvites(body: Fields, key: string, otherCount = 0) {
  const emails = [...new Set(readList(body, key).map((email) => email.toLowerCase()))];
  const message = readText(body, 'message')?.trim() ?? '';

  if (emails.length + otherCount === 0) throw invalid(key, 'Enter at least one email address');
  if (emails.length + otherCount > MAX_INVITES_PER_REQUEST) {
    throw invalid(key, `You can invite up to ${MAX_INVITES_PER_REQUEST} people at once`);
  }
  if (emails.some((email) => email.length > EMAIL_FIELD.maxLength || !EMAIL_REGEX.test(email))) {
    throw invalid(key, 'Not a valid email');
  }
  if (message.length > MAX_INVITE_MESSAGE_LENGTH)
    throw invalid('message', `Must be less than ${MAX_INVITE_MESSAGE_LENGTH} characters`);
  return { emails, message };
}

/** To be called within a transaction, so that a refused request is not counted. */
export function countAgainstLimits({ user, experiments, inviteLimit, mailLimits, origin }: UserCall, count: number) {
  if (experiments.isOnFor(user, ExperimentId.disableInviteLimit)) return;
  inviteLimit.requireTurn(user._id, count);
  mailLimits.requireRoom(origin.ip, count);
}

export function requireVerifiedSender({ user }: UserCall) {
  if (!user.isEmailVerified) throw forbidden('Please verify your email before inviting people.');
}
