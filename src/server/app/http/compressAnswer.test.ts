/*
 * Checks that an answer is compressed only if it is large, its client reads gzip and the caller is
 * on another machine.
 */
import { gunzipSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { createAnswerCompressor } from './compressAnswer.ts';

/**
 * Ten characters a thousand times make 10,000, well above the limit of 4,000.
 */
const BOARD = 'One tree. '.repeat(1000);

// Each refused row breaks just one of the conditions, so none can hide behind another.
it.each([
  ['a large answer for somebody far away', '203.0.113.5', 'gzip, br', BOARD, true],
  ['one for this machine', '127.0.0.1', 'gzip, br', BOARD, false],
  ['one for a client that cannot read it', '203.0.113.5', undefined, BOARD, false],
  ['a small one', '203.0.113.5', 'gzip, br', 'One tree.', false],
])('compresses %s: %s, %s', async (_case, address, accepted, answer, isCompressed) => {
  const headers: Record<string, string> = {};
  const compress = createAnswerCompressor(() => address);
  const request = { raw: { headers: { 'accept-encoding': accepted } } };
  const reply = { header: (name: string, value: string) => Object.assign(headers, { [name]: value }) };
  const sent = await compress(request as never, reply as never, answer);

  // An answer left as it is must not claim an encoding either.
  expect(headers).toEqual(isCompressed ? { 'Content-Encoding': 'gzip' } : {});
  expect(isCompressed ? String(gunzipSync(sent as Buffer)) : sent).toBe(answer);
});
