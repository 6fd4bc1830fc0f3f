import { expect, vi } from 'vitest';

/**
 * In ms. The usual second is too short for a service, or for a lazy view that is compiled while the test waits for it: other
 * tests keep the machine busy.
 */
export const PATIENCE = 10_000;

type Options = number | { timeout?: number; interval?: number };
const addPatience = (options?: Options) => (typeof options === 'number' ? options : { timeout: PATIENCE, ...options });

const { waitFor, waitUntil } = vi;
const { poll } = expect;
vi.waitFor = (callback, options) => waitFor(callback, addPatience(options));
vi.waitUntil = (callback, options) => waitUntil(callback, addPatience(options));
expect.poll = (callback, options) => poll(callback, { timeout: PATIENCE, ...options });
