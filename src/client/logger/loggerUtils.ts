import { DebugSettingName } from '../debug/debugConstants.ts';
import { type DebugValue, getDebugValue } from '../debug/debugUtil.ts';
import { LogLevel } from './loggerConstants.ts';

function getLogLevelFromValue(value: DebugValue | undefined): number {
  if (typeof value === 'number') return value;
  return value ? LogLevel.FINEST : LogLevel.ERROR;
}

export const getGlobalLogLevel = () => getLogLevelFromValue(getDebugValue(DebugSettingName.LOGS));

export const getChannelLogLevel = (channel: string) =>
  getLogLevelFromValue(getDebugValue(`${DebugSettingName.LOGS}.${channel}`));

export const isLoggerDebugEnabled = (channel: string) => getChannelLogLevel(channel) > LogLevel.WARN;
