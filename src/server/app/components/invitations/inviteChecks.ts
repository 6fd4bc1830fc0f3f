import { MAX_INVITE_MESSAGE_LENGTH, MAX_INVITES_PER_REQUEST } from '#common/api/mailApi.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { DAY } from '#common/utils/timeUtil.ts';
import { EMAIL_FIELD, EMAIL_REGEX } from '#common/validation/validationConstants.ts';
import { type Fields, readList, readText } from '../../http/input.ts';
import { forbidden, tooManyRequests } from '../../http/refusals.ts';
import type { UserCall } from '../../http/route.ts';

const MAX_INVITES_PER_DAY = 200;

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
export function countAgainstLimits({ db, user, experiments, mailLimits, origin }: UserCall, count: number) {
  if (experiments.isOnFor(user, ExperimentId.disableInviteLimit)) return;

  db.run('DELETE FROM sent_invites WHERE sent_at <= ?', Date.now() - DAY);
  db.run('INSERT INTO sent_invites (user_id, sent_at, count) VALUES (?, ?, ?)', user._id, Date.now(), count);
  const sent = db.get<{ total: number }>('SELECT sum(count) AS total FROM sent_invites WHERE user_id = ?', user._id);
  if (sent && sent.total > MAX_INVITES_PER_DAY) {
    throw tooManyRequests(`You can send up to ${MAX_INVITES_PER_DAY} invitations a day. Please try again tomorrow.`);
  }
  mailLimits.requireRoom(origin.ip, count);
}

export function requireVerifiedSender({ user }: UserCall) {
  if (!user.isEmailVerified) throw forbidden('Please verify your email before inviting people.');
}
