import { pick } from 'es-toolkit';
import { getPersonalUserChannel } from '#common/utils/socket/socketChannels.ts';
import { cutText } from '#common/utils/stringUtil.ts';
import { REGISTRATION_FIELDS } from '#common/validation/validationConstants.ts';
import { badRequest } from '../../http/refusals.ts';
import { anyFields, anyList, clearable, lenient, number, optional, record, text, time } from '../../parsers.ts';
import { parseImage } from '../media/imageParser.ts';
import { type ActionHandler, toOwnDevices } from '../socket/actionHandler.ts';

/** A given name, a blank and a family name. */
const MAX_NAME_LENGTH = REGISTRATION_FIELDS.givenName.maxLength + 1 + REGISTRATION_FIELDS.familyName.maxLength;

/** In characters. A record is read at each request of its user, and the picture goes to all who know them. */
const MAX_RECORD_LENGTH = 200_000;

const nameText = optional((value) => cutText(text(value), MAX_NAME_LENGTH));

/** All that users may change of themselves. Any other key is dropped. */
const parseUserChanges = record({
  name: optional(record({ displayName: nameText, givenName: nameText, familyName: nameText })),
  image: clearable(parseImage),
  settings: optional(anyFields),
  education: optional(number),
  onboarding: clearable(text),
  segments: optional(anyList),
  userSegment: clearable(text),
  timezoneOffset: optional(number),
  lastCheckedNotifications: optional(time),
  lastCheckedQuickNotes: optional(time),
});

export const handleUserUpdate: ActionHandler = (action, { users, profileLimit, session: { userId } }) => {
  const changes = parseUserChanges(action.changes ?? {});
  const record = { ...changes, settings: { ...users.get(userId)?.settings, ...changes.settings } };
  if (JSON.stringify(record).length > MAX_RECORD_LENGTH) throw badRequest('That is too much for one profile.', 413);
  const profile = pick(changes, ['name', 'image']);
  const isProfileChanged = Object.keys(profile).length > 0;
  if (isProfileChanged) profileLimit.requireTurn(userId);
  users.update(userId, record);

  return (receiver) => {
    if (receiver.hears(getPersonalUserChannel(userId))) return { userId, changes, personal: action.personal === true };
    return isProfileChanged && receiver.hears(userId) ? { userId, changes: profile, personal: false } : undefined;
  };
};

export const handleChecked =
  (field: 'lastCheckedNotifications' | 'lastCheckedQuickNotes'): ActionHandler =>
  (action, context) => {
    context.users.update(context.session.userId, { [field]: time(action.timestamp) });
    return toOwnDevices(context);
  };

export const handleLogout: ActionHandler = (action, context) => {
  const { sessions, session } = context;
  // A sign-out that was left in the send buffer must not end the session of the next sign-in.
  const isLeftOver = action.replay && (lenient(time)(action.timestamp) ?? 0) < session.createdAt;
  if (isLeftOver) return undefined;

  sessions.end(session);
  return toOwnDevices(context);
};
