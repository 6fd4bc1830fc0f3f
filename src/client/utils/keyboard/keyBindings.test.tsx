import { fireEvent } from '@testing-library/react';
import { expect, it } from 'vitest';
import { completeKeyCodes } from './keyBindings.ts';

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
