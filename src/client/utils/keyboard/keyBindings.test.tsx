import { fireEvent } from '@testing-library/react';
import { expect, it } from 'vitest';
import { completeKeyCodes, matchesKeys } from './keyBindings.ts';

completeKeyCodes();

it.each([
  ['β', 'KeyB', 0, 66],
  ['۱', 'Digit1', 0, 49],
  ['ز', 'Period', 0, 190],
  ['a', 'KeyQ', 65, 65],
])('%j on %s with the code %i has the code %i', (key, code, keyCode, expected) => {
  const event = new KeyboardEvent('keydown', { key, code, keyCode });
  fireEvent(document.body, event);
  expect(event.keyCode).toBe(expected);
});

it.each([
  ['ظ', 'Slash', '/', true],
  ['ж', 'Backslash', '\\', true],
  ['х', 'BracketLeft', '[', true],
  ['ü', 'BracketLeft', '[', false],
  ['ข', 'Minus', '-', true],
  ['ß', 'Minus', '-', false],
  ['à', 'Digit0', '0', true],
  ['-', 'Digit6', '6', false],
])('%j on %s is the key %j: %j', (key, code, name, expected) => {
  expect(matchesKeys(new KeyboardEvent('keydown', { key, code, ctrlKey: true }), `ctrl+${name}`)).toBe(expected);
});

it('takes a letter that AltGr makes for no other', () => {
  const event = new KeyboardEvent('keydown', { key: 'ż', code: 'KeyZ', modifierAltGraph: true });
  expect(matchesKeys(event, 'z')).toBe(false);
});
