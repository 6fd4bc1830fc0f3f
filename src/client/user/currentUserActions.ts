import type { UserRecord } from '#common/users/userModel.ts';
import { CURRENT_USER_INCREMENT_TICK, CURRENT_USER_SET } from './currentUserConstants.ts';

export const setCurrentUser = (user: UserRecord) => ({ type: CURRENT_USER_SET, user }) as const;

export const incrementClientTick = (count: number) => ({ type: CURRENT_USER_INCREMENT_TICK, count }) as const;

export type CurrentUserAction = ReturnType<typeof setCurrentUser | typeof incrementClientTick>;
