import { expect, it } from 'vitest';
import { parseUserAgent, safelyGetUserAgentBrowserName } from './userAgentUtil.ts';

it.each([
  ['Mozilla/5.0 Chrome/140.0', undefined],
  ['Quorvine/3.18.7 Chrome/140.0', { appVersion: '3.18.7', runtimeVersion: '140.0', isDesktopRuntime: true }],
  ['Quorvine/ios/2.1', { appVersion: '2.1', runtimeVersion: '', isDesktopRuntime: false }],
])('finds the application in %j', (userAgent, expected) => {
  expect(parseUserAgent(userAgent)).toEqual(expected);
});

it.each([
  ['Mozilla/5.0 (X11; Linux x86_64; rv:130.0) Gecko/20100101 Firefox/130.0', 'Firefox'],
  ['gibberish', 'Unknown'],
  ['', 'Unknown'],
])('names the browser of %j', (userAgent, expected) => {
  expect(safelyGetUserAgentBrowserName(userAgent)).toBe(expected);
});
