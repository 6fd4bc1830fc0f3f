import { shiftIntoTimezone, shiftOutOfTimezone } from '../../utils/timeUtil.ts';
import { getUserTimezoneOffset, type MaybeUser } from './userPropertyUtils.ts';

export const getDateAlignedToUserTimezone = (date: Date, user: MaybeUser) =>
  new Date(shiftIntoTimezone(date.getTime(), getUserTimezoneOffset(user)));

export const getLocalDateAlignedToUserUTC = (date: Date, user: MaybeUser) =>
  new Date(shiftOutOfTimezone(date.getTime(), getUserTimezoneOffset(user) ?? 0));
