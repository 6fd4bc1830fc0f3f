import type { AppAction } from '#common/actions/actionTypes.ts';
import { isBatchAction } from '#common/actions/batchActions.ts';
import { DEBUG_LEVEL } from '#common/config/configConstants.ts';
import { ELEMENT_UPDATE, ElementUpdateType } from '#common/elements/elementConstants.ts';
import { CURSOR_UPDATE } from '#common/users/liveCursor/liveCursorConstants.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { DebugSettingName } from '../debug/debugConstants.ts';
import { isDebugEnabledExplicitly } from '../debug/debugUtil.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { getClientConfig } from '../utils/getClientConfig.ts';
import { createLogger, DEFAULT_LOG_STYLE } from './actionLogger.ts';
import { LoggerChannel } from './loggerConstants.ts';

/** These actions come with every key or move of a pointer, and are logged only with a `debugLevel` above their rank. */
const LOG_FILTER_ACTIONS: Partial<Record<string, number>> = {
  COMPOSE_EMAIL_SET_EDITOR_STATE: DEBUG_LEVEL.FINE,
  EDITOR_STATE_CHANGED: DEBUG_LEVEL.FINE,
  SET_ACTIVE_TIPTAP_EDITOR: DEBUG_LEVEL.FINE,
  [CURSOR_UPDATE]: DEBUG_LEVEL.FINE,
};

const ACTION_NAME_COLORS = [
  ['RESOURCES_MARKED_AS_STALE', 'orange'],
  ['RESOURCES_FETCH_ERROR', 'red'],
  ['RESOURCES_', 'steelblue'],
  ['ELEMENT', '#4bad63'],
] as const;

const isLogged = ({ type }: AppAction) =>
  (LOG_FILTER_ACTIONS[type] ?? Number.NEGATIVE_INFINITY) < (getClientConfig().debugLevel ?? DEBUG_LEVEL.OFF);

const getUpdateType = (action: AppAction) => action.type === ELEMENT_UPDATE && prop<string>('updateType', action);

function getActionNameColor(action: AppAction) {
  if (getUpdateType(action) === ElementUpdateType.DIFF_UPDATE_ERROR_RECOVERY) return 'OrangeRed';
  return ACTION_NAME_COLORS.find(([prefix]) => action.type.startsWith(prefix))?.[1];
}

function getActionName(action: AppAction) {
  if (isBatchAction(action)) return action.payload.map(({ type }) => type).join(', ');
  const detail = action.type.startsWith('RESOURCES') ? prop<string>('resource', action) : getUpdateType(action);
  return detail ? `${action.type} - ${detail}` : action.type;
}

/** Details are off unless they are asked for by name: the switch for all logs is for those who read what goes on. */
const showsDetails = () => isDebugEnabledExplicitly(DebugSettingName.STORE_DETAILS);

function formatTitle(action: AppAction, duration: number, startTime: string, color: string | undefined) {
  const kind = isBatchAction(action) ? 'batch action' : 'action';
  const source = prop<string>('source', action);
  const time = showsDetails() ? `@ ${startTime} ` : '';
  const tail = `${source ? `* ${source} * ` : ''}${time}(in ${duration.toFixed(2)} ms)`;
  const nameStyle = color ? `color: ${color}` : '';
  return [`%c ${kind} %c${getActionName(action)} %c${tail}`, DEFAULT_LOG_STYLE, nameStyle, DEFAULT_LOG_STYLE];
}

const createStoreLogger = (getColor: (action: AppAction) => string | undefined) =>
  createLogger({
    predicate: isLogged,
    formatTitle: (action, duration, startTime) => formatTitle(action, duration, startTime, getColor(action)),
    diff: showsDetails,
  });

/** Shows each action as a bar, named after its type, in the browser's performance panel. */
const debugActionTimeMiddleware: AppMiddleware = () => (next) => (action) => {
  const start = performance.now();
  try {
    return next(action);
  } finally {
    performance.measure(action.type, { start });
  }
};

export const STORE_LOGGERS = {
  [LoggerChannel.STORE_LOG]: debugActionTimeMiddleware,
  [LoggerChannel.STORE_LOG_MAIN]: createStoreLogger(getActionNameColor),
  [LoggerChannel.STORE_LOG_MEASUREMENTS]: createStoreLogger(() => 'darkgoldenrod'),
  [LoggerChannel.STORE_LOG_EDITOR]: createStoreLogger(() => 'mediumpurple'),
  [LoggerChannel.STORE_LOG_COLLAB]: createStoreLogger(() => 'indianred'),
};
