/*
 * Checks the storage hooks through a rendered component and the real `localStorage` of the test
 * environment: what they read at first, what they write, and what the view shows when writing
 * fails.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { useLocalStorage, useLocalStorageReducer } from './localStorageHooks.ts';

// The cases share the key "key", so the storage is emptied between them.
afterEach(() => {
  vi.restoreAllMocks();
  localStorage.clear();
});

// Stored `false` and `null` are values in their own right and must not give way to the initial
// one; empty or broken text must.
it.each([
  ['false', false],
  ['null', null],
  ['', 'initial'],
  ['{broken', 'initial'],
])('reads the stored text %j as %j', (text, expected) => {
  localStorage.setItem('key', text);
  expect(renderHook(() => useLocalStorage('key', 'initial')).result.current[0]).toBe(expected);
});

it('stores what is set, and still changes the view when storage is full', () => {
  const { result } = renderHook(() => useLocalStorage('count', 1));
  act(() => result.current[1]((count) => count + 1));
  expect(localStorage.getItem('count')).toBe('2');

  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('Quota exceeded');
  });
  // The view goes from 2 back to the initial 1 although each write now throws.
  act(() => result.current[2]());
  expect(result.current[0]).toBe(1);
});

it('goes on from the stored state of a reducer', () => {
  localStorage.setItem('sum', '5');
  const { result } = renderHook(() => useLocalStorageReducer('sum', (sum: number, step: number) => sum + step, 0));
  // Had the reducer begun from its initial 0, the stored sum would be 2.
  act(() => result.current[1](2));
  expect(localStorage.getItem('sum')).toBe('7');
});
