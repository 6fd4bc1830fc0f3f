import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELEMENT_EDIT_START } from '#common/elements/selectionConstants.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { GetState } from '../../store/storeTypes.ts';
import { requestSecondAnimationFrame } from '../../utils/animationFrames.ts';
import { withPerformanceMonitor } from '../analyticsGateway.ts';
import type { Attributes } from '../pageClients.ts';

export type TimingOperation =
  | 'boardNavigation'
  | 'elementCreation'
  | 'localCache.keyvalIdbInit'
  | 'localCache.getCachedReduxState'
  | 'localCache.getCachedReduxState.cacheObjectRetrieval'
  | 'localCache.getCachedReduxState.getPersistedState';

const runs = new Map<TimingOperation, { startTime: number; attributes?: Attributes }>();

let getState: GetState | undefined;

/** Once a store is connected, reports also say how much it holds. */
export function connectToStore(store: { getState: GetState }) {
  getState = store.getState;
}

/** The browser keeps every entry until the page closes, which may be after days. */
function clearEntries(operation: TimingOperation) {
  performance.clearMarks(`QV-${operation}-start`);
  performance.clearMarks(`QV-${operation}-end`);
  performance.clearMeasures(`QV-${operation}-duration`);
}

/** An operation that is already running starts anew. */
export function startOperation(operation: TimingOperation, attributes?: Attributes) {
  clearEntries(operation);
  performance.mark(`QV-${operation}-start`);
  runs.set(operation, { startTime: getCurrentTime(), attributes });
}

export const cancelOperation = (operation: TimingOperation) => void runs.delete(operation);

/** Leaves a measure in the browser's performance panel, with or without a monitor. */
export function endOperation(operation: TimingOperation, endAttributes?: Attributes) {
  const run = runs.get(operation);
  if (!run) return;
  cancelOperation(operation);

  const duration = getCurrentTime() - run.startTime;
  const attributes = { ...run.attributes, ...endAttributes };
  const end = performance.mark(`QV-${operation}-end`).startTime;
  // The measure goes by the times, not the marks: the page may have cleared those.
  performance.measure(`QV-${operation}-duration`, { start: Math.max(0, end - duration), end });
  withPerformanceMonitor((monitor) => monitor.reportOperation(operation, duration, attributes, getState?.()));
}

export function timeOperation<Result>(operation: TimingOperation, run: () => Promise<Result>) {
  startOperation(operation);
  return run().finally(() => endOperation(operation));
}

/** Reports what happens at one moment, and so has no duration. */
export const sendNewRelicPageAction = (name: string, attributes?: Attributes) =>
  withPerformanceMonitor((monitor) => monitor.sendPageAction(name, attributes, getState?.()));

/** A new element is there once its editor has been painted. */
export function handleTimedAction({ type, remote }: AppAction) {
  if (type !== ELEMENT_EDIT_START || remote || !runs.has('elementCreation')) return;
  requestSecondAnimationFrame(() => endOperation('elementCreation'));
}
