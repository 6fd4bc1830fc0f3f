/*
 * Builds a log action whose operation and data share one `monitoring` object, so a data key named
 * `operation` replaces the operation.
 */
import { type ActionFlags, MonitoringActionType } from './actionTypes.ts';

type MonitoringEntry = Pick<ActionFlags, 'user'> & { operation: string; data?: Record<string, unknown> };

/** A line for the service's log. */
export const monitorLogAction = ({ user, operation, data }: MonitoringEntry) =>
  ({ type: MonitoringActionType.LOG, monitoring: { operation, ...data }, user }) as const;
