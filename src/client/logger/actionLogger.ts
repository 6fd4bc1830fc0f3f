import type { AppAction } from '#common/actions/actionTypes.ts';
import type { AppMiddleware } from '../store/storeTypes.ts';

export const DEFAULT_LOG_STYLE = 'color: gray; font-weight: lighter;';

type Entry = { action: AppAction; started: number; prevState: unknown; failure?: { error: unknown } };

type ActionLoggerOptions = {
  /** The heading of an action's group: a console format, then a style for each of its "%c". */
  formatTitle: (action: AppAction, duration: number) => string[];
  predicate?: (action: AppAction) => boolean;
};

const printPart = (label: string, color: string, value: unknown) =>
  console.log(`%c ${label.padEnd(10)}`, `color: ${color}; font-weight: bold`, value);

function printEntry({ action, prevState, failure }: Entry, nextState: unknown, title: string[]) {
  console.groupCollapsed(...title);
  printPart('prev state', '#9E9E9E', prevState);
  printPart('action', '#03A9F4', action);
  if (failure) printPart('error', '#F20404', failure.error);
  printPart('next state', '#4CAF50', nextState);
  console.groupEnd();
}

/** Prints each action with the state before and after it. */
export const createActionLogger =
  ({ formatTitle, predicate = () => true }: ActionLoggerOptions): AppMiddleware =>
  ({ getState }) => {
    // An action that is dispatched from within another ends first. Waiting here keeps them in the order of their start.
    const buffer: Entry[] = [];

    function printBuffer() {
      const end = { started: performance.now(), prevState: getState() };
      const entries = buffer.splice(0);
      for (const [index, entry] of entries.entries()) {
        const following = entries[index + 1] ?? end;
        printEntry(entry, following.prevState, formatTitle(entry.action, following.started - entry.started));
      }
    }

    return (next) => (action) => {
      if (!predicate(action)) return next(action);

      const entry: Entry = { action, started: performance.now(), prevState: getState() };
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
