import { setFlagsFromString } from 'node:v8';
import { Worker } from 'node:worker_threads';

// Node.js itself runs WebAssembly in its threads. Version 24 may free code that another thread is just taking up
// again, which ends the whole process. So none is freed.
setFlagsFromString('--no-wasm-code-gc');

export const startThread = (file: URL, workerData: unknown) => new Worker(file, { workerData, execArgv: [] });
