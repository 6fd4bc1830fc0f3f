import { objectIdCreationSeconds } from '../utils/objectIdUtil.ts';

export const USER_GROUP_COUNT = 100;

/** The group goes by the second in which the id was made: -1 without an id, and no number for the guest's. */
export const getUserGroup = (userId: string | undefined) =>
  userId ? objectIdCreationSeconds(userId) % USER_GROUP_COUNT : -1;
