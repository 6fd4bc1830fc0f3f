/*
 * Folds lists of actions through the reducer from its initial state and checks the update status
 * and the lifetime of the close message.
 */
import { expect, it } from 'vitest';
import {
  autoUpdateCheckComplete,
  autoUpdateCheckForUpdates,
  autoUpdateComplete,
  autoUpdateError,
  type ElectronAction,
  electronSetCloseMessage,
  electronStoreRehydrated,
} from '#common/electron/electronActions.ts';
import { type ElectronState, electronReducer } from './electronReducer.ts';

/**
 * The explicit undefined makes the reducer's default state the start. Without it, `reduce` would
 * take the first action as the state.
 */
const reduce = (actions: ElectronAction[]) => actions.reduce<ElectronState | undefined>(electronReducer, undefined);
const check = [autoUpdateCheckForUpdates(), autoUpdateCheckComplete()];

it.each([
  ['a check that finds nothing', check, null],
  ['a check after a download', [autoUpdateComplete('4.0.0'), ...check], 'READY'],
  ['a failure', [autoUpdateCheckForUpdates(), autoUpdateError('No feed')], 'ERROR'],
])('shows the update status after %s', (_name, actions, status) => {
  expect(reduce(actions)?.get('autoUpdate')).toBe(status);
});

it('keeps a close message no longer than the page that set it', () => {
  const state = reduce([electronSetCloseMessage({ title: 'Uploads', message: 'Will be lost' })]);
  expect(state?.get('closeMessage')).toEqual({ type: 'warning', title: 'Uploads', message: 'Will be lost' });
  // The rehydration action stands for a new page, which no longer has the view behind the message.
  expect(electronReducer(state, electronStoreRehydrated('device')).get('closeMessage')).toBeUndefined();
});
