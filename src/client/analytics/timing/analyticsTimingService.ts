import type { AppAction } from '#common/actions/actionTypes.ts';
import { ELEMENT_EDIT_START } from '#common/elements/selectionConstants.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import type { GetState } from '../../store/storeTypes.ts';
import { requestSecondAnimationFrame } from '../../utils/animationFrames.ts';
import { withPerformanceMonitor } from '../analyticsGateway.ts';
import type { Attributes } from '../pageClients.ts';

export type TimingOperation = 'boardNavigation' | 'elementCreation' | 'localCache.getCachedReduxState';

const startTimes = new Map<TimingOperation, number>();

let getState: GetState | undefined;

/** From then on, a report also says how much the store holds. */
export function connectToStore(store: { getState: GetState }) {
  getState = store.getState;
}

/** Starts anew if it is running. */
export function startOperation(operation: TimingOperation) {
  performance.mark(`QV-${operation}-start`);
  startTimes.set(operation, getCurrentTime());
}

export const cancelOperation = (operation: TimingOperation) => void startTimes.delete(operation);

/** Leaves a measure in the browser's performance panel, with or without a monitor. */
export function endOperation(operation: TimingOperation, attributes?: Attributes) {
  const startTime = startTimes.get(operation);
  if (startTime === undefined) return;
  cancelOperation(operation);

  const duration = getCurrentTime() - startTime;
  const end = performance.mark(`QV-${operation}-end`).startTime;
  // By the times, not the marks: the page may have cleared those.
  performance.measure(`QV-${operation}-duration`, { start: Math.max(0, end - duration), end });
  withPerformanceMonitor((monitor) => monitor.reportOperation(operation, duration, attributes, getState?.()));
}

/** For what happens at one moment. */
export const sendNewRelicPageAction = (name: string, attributes?: Attributes) =>
  withPerformanceMonitor((monitor) => monitor.sendPageAction(name, attributes, getState?.()));

/** A new element is there once its editor has been painted. */
export function handleTimedAction({ type, remote }: AppAction) {
  if (type !== ELEMENT_EDIT_START || remote || !startTimes.has('elementCreation')) return;
  requestSecondAnimationFrame(() => endOperation('elementCreation'));
}
