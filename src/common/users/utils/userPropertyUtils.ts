import type { ExperimentId } from '../../experiments/experimentsConstants.ts';
import { asObject, prop, propIn, toArray } from '../../utils/immutableHelper.ts';
import { ALL_COMMUNICATION, USER_ROLES, type UserOnlineStatus, type UserRole } from '../userConstants.ts';
import type { UserImage, UserSettings } from '../userModel.ts';

/** The settings of whoever has made no choice. A switch that is not named is off. */
const USER_SETTING_DEFAULTS: Partial<UserSettings> = {
  showGrid: true,
  pushCards: true,
  enableTemplatePicker: true,
  enableDoubleClickToCreateNotes: true,
  enableFeatureSuggestion: true,
  enableUndoRedoButtons: true,
  enableUndoRedoButtonsForIpad: true,
};

/** A user's record, plain or as the store holds it. Nested values are read out of it as plain data. */
export type MaybeUser = object | null | undefined;

export const getUserId = prop<string>('_id');
export const getUserEmail = prop<string>('email');
export const getFullName = propIn<string>(['name', 'displayName']);
export const getGivenName = propIn<string>(['name', 'givenName']);
export const getFamilyName = propIn<string>(['name', 'familyName']);
const getUserRole = prop<UserRole>('role');
export const getUserOnlineStatus = prop<UserOnlineStatus>('onlineStatus');
export const getUserCurrentBoardId = prop<string | null>('currentBoardId');
export const getUserTimezoneOffset = prop<number>('timezoneOffset');
export const getLastAccessDate = prop<number>('lastAccessDate');

export const getUserImage = (user: MaybeUser) => asObject<UserImage | null | undefined>(prop('image', user));
export const userHasImage = (user: MaybeUser) => Boolean(prop('image', user));
export const userHasPassword = (user: MaybeUser) => Boolean(prop('hasPassword', user));
export const isRegisteredUser = (user: MaybeUser) => Boolean(prop('isRegistered', user));
export const isInvitedUser = (user: MaybeUser) => Boolean(prop('isInvited', user));

export function isStaffUser(user: MaybeUser): boolean {
  const role = getUserRole(user);
  return role === USER_ROLES.STAFF || role === USER_ROLES.ADMIN;
}

export const getUserSetting = <Key extends keyof UserSettings>(user: MaybeUser, key: Key) =>
  asObject<UserSettings[Key]>(propIn(['settings', key], user) ?? USER_SETTING_DEFAULTS[key]);

export type CommunicationChannel = 'emailPreferences' | 'pushPreferences';

/** The mask of the categories that are on: all, for somebody who has made no choice. */
export const getCommunicationPreferences = (user: MaybeUser, channel: CommunicationChannel) =>
  getUserSetting(user, channel) ?? ALL_COMMUNICATION;

export const wantsCommunication = (user: MaybeUser, channel: CommunicationChannel, category: number) =>
  (getCommunicationPreferences(user, channel) & category) !== 0;

export const getUsedPlatforms = (user: MaybeUser): string[] => toArray<string>(prop('usedPlatforms', user)) ?? [];
export const getUserExperiments = (user: MaybeUser): string[] => toArray<string>(prop('experiments', user)) ?? [];

/** The user's own switch decides; without one, the experiments that the service has switched on for the user. */
export const isFeatureEnabledForUser = (experimentId: ExperimentId, user: MaybeUser, byDefault = false): boolean =>
  propIn<boolean>(['flags', experimentId], user) ?? (getUserExperiments(user).includes(experimentId) || byDefault);
