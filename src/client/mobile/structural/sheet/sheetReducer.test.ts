import { expect, it } from 'vitest';
import { LOCATION_CHANGE } from '#client/routing/routingConstants.ts';
import { closeSheet, openSheet, updateSheetActiveSnapPoint } from './sheetActions.ts';
import { sheetReducer } from './sheetReducer.ts';

const sheetsAfter = (...actions: Parameters<typeof sheetReducer>[1][]) => actions.reduce(sheetReducer, {});

it('keeps the sheets of two instances apart', () => {
  const sheets = sheetsAfter(
    openSheet('DueDateTool', 'a'),
    openSheet('DueDateTool', 'b'),
    updateSheetActiveSnapPoint(0.4, 'DueDateTool', 'b'),
    closeSheet('DueDateTool', 'a'),
  );
  expect(Object.keys(sheets)).toEqual(['DueDateTool-b']);
  expect(sheets['DueDateTool-b']?.activeSnapPoint).toBe(0.4);
});

it('closes on a change of route all but the sheets that outlast it', () => {
  const sheets = sheetsAfter(openSheet('Inbox'), openSheet('SearchTool'), openSheet('Notifications'), {
    type: LOCATION_CHANGE,
  });
  expect(Object.keys(sheets)).toEqual(['SearchTool']);
});

it.each([
  ['opening an open sheet', openSheet('Sharing')],
  ['opening it with an empty instance id', openSheet('Sharing', '')],
  ['closing a closed sheet', closeSheet('Inbox')],
  ['moving a closed sheet', updateSheetActiveSnapPoint(1, 'Inbox')],
  ['a change of route that closes nothing', { type: LOCATION_CHANGE } as const],
])('leaves the very same state after %s', (_name, action) => {
  const sheets = sheetsAfter(openSheet('Sharing'), updateSheetActiveSnapPoint(1, 'Sharing'));
  expect(sheetReducer(sheets, action)).toBe(sheets);
});
