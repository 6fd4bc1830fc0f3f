import { VISIBLE_CONNECTION_STATUS_CHANGED, type VisibleConnectionStatus } from './visibleConnectionStatusConstants.ts';

export const visibleConnectionStatusChanged = (status: VisibleConnectionStatus) =>
  ({ type: VISIBLE_CONNECTION_STATUS_CHANGED, status }) as const;

export type VisibleConnectionStatusAction = ReturnType<typeof visibleConnectionStatusChanged>;
