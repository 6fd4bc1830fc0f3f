import type { AppAction } from '#common/actions/actionTypes.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';
import { type Difference, getDifferences } from './stateDiff.ts';

declare global {
  interface Console {
    /** Set it in the console, and each logged action tells from where it was dispatched. */
    withTrace?: boolean;
  }
}

export const DEFAULT_LOG_STYLE = 'color: gray; font-weight: lighter;';

const PARTS = {
  prevState: ['prev state', '#9E9E9E'],
  action: ['action', '#03A9F4'],
  error: ['error', '#F20404'],
  nextState: ['next state', '#4CAF50'],
} as const;
type Part = keyof typeof PARTS;

type Entry = { action: AppAction; startTime: Date; started: number; prevState: unknown; failure?: { error: unknown } };

/** An operation of the console. Without one, a part is left out. */
type Level = 'debug' | 'error' | 'info' | 'log' | 'warn' | undefined;
type LevelOption = Level | ((action: AppAction) => Level) | Partial<Record<Part, Level | ((value: unknown) => Level)>>;

type ActionLoggerOptions = {
  /** The heading of an action's group: a console format, then a style for each of its "%c". */
  formatTitle: (action: AppAction, duration: number, startTime: string) => string[];
  predicate?: (action: AppAction) => boolean;
  level?: LevelOption;
  /** Whether to tell what the action has changed. */
  diff?: (action: AppAction) => boolean;
};

function getLogLevel(level: LevelOption, action: AppAction, part: Part, value: unknown): Level {
  if (typeof level === 'function') return level(action);
  const choice = typeof level === 'object' ? level[part] : level;
  return typeof choice === 'function' ? choice(value) : choice;
}

/** In local time, such as 09:05:07.042. */
function formatTime(time: Date) {
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map((part) => String(part).padStart(2, '0'));
  return `${clock.join(':')}.${String(time.getMilliseconds()).padStart(3, '0')}`;
}

const DIFFERENCE_COLORS = { CHANGED: '#2196F3', ADDED: '#4CAF50', DELETED: '#F44336', ARRAY: '#2196F3' };

function describeDifference(difference: Difference): unknown[] {
  const path = difference.path.join('.');
  switch (difference.kind) {
    case 'CHANGED':
      return [path, difference.before, '→', difference.after];
    case 'ADDED':
      return [path, difference.after];
    case 'DELETED':
      return [path];
    case 'ARRAY':
      return [`${path}[${difference.index}]`, difference.item];
  }
}

function printDifferences(before: unknown, after: unknown) {
  const differences = getDifferences(before, after);
  console.groupCollapsed('diff');
  for (const difference of differences) {
    const style = `color: ${DIFFERENCE_COLORS[difference.kind]}; font-weight: bold`;
    console.log(`%c ${difference.kind}:`, style, ...describeDifference(difference));
  }
  if (differences.length === 0) console.log('—— no diff ——');
  console.groupEnd();
}

function printTrace() {
  console.groupCollapsed('TRACE');
  console.trace();
  console.groupEnd();
}

/** Prints each action with the state before and after it. */
export const createLogger =
  ({ formatTitle, predicate = () => true, level = 'log', diff }: ActionLoggerOptions): AppMiddleware =>
  ({ getState }) => {
    // An action that is dispatched from within another ends first. Waiting here keeps them in the order of their start.
    const buffer: Entry[] = [];

    function printEntry(
      { action, startTime, started, prevState, failure }: Entry,
      next: Pick<Entry, 'started' | 'prevState'>,
    ) {
      function printPart(part: Part, value: unknown) {
        const operation = getLogLevel(level, action, part, value);
        const [label, color] = PARTS[part];
        if (operation) console[operation](`%c ${label.padEnd(10)}`, `color: ${color}; font-weight: bold`, value);
      }

      console.groupCollapsed(...formatTitle(action, next.started - started, formatTime(startTime)));
      printPart('prevState', prevState);
      printPart('action', action);
      if (failure) printPart('error', failure.error);
      printPart('nextState', next.prevState);
      if (console.withTrace) printTrace();
      if (diff?.(action)) printDifferences(prevState, next.prevState);
      console.groupEnd();
    }

    function printBuffer() {
      const end = { started: performance.now(), prevState: getState() };
      const entries = buffer.splice(0);
      for (const [index, entry] of entries.entries()) printEntry(entry, entries[index + 1] ?? end);
    }

    return (next) => (action) => {
      if (!predicate(action)) return next(action);

      const entry: Entry = { action, startTime: new Date(), started: performance.now(), prevState: getState() };
      buffer.push(entry);
      try {
        return next(action);
      } catch (error) {
        entry.failure = { error };
        throw error;
      } finally {
        printBuffer();
      }
    };
  };
