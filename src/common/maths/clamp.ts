import { curry3 } from './curry.ts';

/** Where the bounds cross, the lower one wins. */
export const clamp = curry3((min: number, max: number, value: number) => Math.max(Math.min(value, max), min));
