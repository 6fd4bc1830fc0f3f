/*
 * Runs threads that compile and drop WebAssembly again and again in a child process, and checks
 * that this process ends by itself. What ends a whole process would otherwise take the test runner
 * along. CHURN reaches the threads as the text of a `data:` URL, through the same startThread that
 * the service uses.
 */
import { spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

/** Runs in each thread: calls functions of seven numbers, whole or not, from WebAssembly that is soon dropped. */
const CHURN = `
  const [I32, F32] = [0x7f, 0x7d];
  const compile = (types) => {
    const signatures = [2, 0x60, 7, ...types, 1, I32, 0x60, 0, 1, I32];
    const code = [0, ...types.flatMap((type) => (type === I32 ? [0x41, 1] : [0x43, 0, 0, 0, 0])), 0x10, 0, 0x0b];
    return new WebAssembly.Module(new Uint8Array([
      0, 0x61, 0x73, 0x6d, 1, 0, 0, 0, 1, signatures.length, ...signatures, 2, 7, 1, 1, 0x65, 1, 0x66, 0, 0,
      3, 2, 1, 1, 7, 5, 1, 1, 0x67, 0, 1, 10, code.length + 2, 1, code.length, ...code,
    ]));
  };
  const end = Date.now() + 2000;
  for (let round = 1; Date.now() < end; round++) {
    const types = Array.from({ length: 7 }, () => (Math.random() < 0.5 ? I32 : F32));
    const { exports } = new WebAssembly.Instance(compile(types), { e: { f: () => 1 } });
    for (let call = 0; call < 20; call++) exports.g();
    if (round % 50 === 0) gc();
  }`;

test('threads that run the same WebAssembly do not end the process', () => {
  const script = `
    import { startThread } from ${JSON.stringify(import.meta.resolve('./startThread.ts'))};
    const file = new URL(${JSON.stringify(`data:text/javascript,${encodeURIComponent(CHURN)}`)});
    for (let count = 0; count < 5; count++) startThread(file);`;
  // With these flags, what otherwise takes thousands of starts happens within a second.
  const flags = ['--wasm-wrapper-tiering-budget=10', '--stress-wasm-code-gc', '--expose-gc'];
  // V8's flags hold for the whole process, so `gc` exists in the threads too, although startThread
  // gives them an empty `execArgv`.
  const { status, signal } = spawnSync(process.execPath, [...flags, '--input-type=module', '-e', script], {
    timeout: 60_000,
  });
  // The status is null when a signal has ended the process, so a crash fails here, and so does a
  // hang, which the timeout ends with a signal.
  expect({ status, signal }).toEqual({ status: 0, signal: null });
}, 90_000);
