import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';

type Incoming = {
  id?: number;
  result?: unknown;
  error?: { message: string };
  method?: string;
  params?: unknown;
  sessionId?: string;
};

/** The browser itself, or one of its pages, in the DevTools protocol. */
export type Session = {
  send<Result = unknown>(method: string, params?: object): Promise<Result>;
  on<Params>(event: string, listener: (params: Params) => void): void;
};

export type Pipe = Session & { getSession(sessionId: string): Session };

const SEPARATOR = '\0';

function readMessages(input: Readable, onMessage: (message: Incoming) => void) {
  let unfinished = '';
  input.setEncoding('utf8').on('data', (chunk: string) => {
    const texts = chunk.split(SEPARATOR);
    texts[0] = unfinished + texts[0];
    unfinished = texts.pop() ?? '';
    // Each message has a turn of its own: a listener that throws must not cost the messages behind it, and whoever
    // awaits an answer goes on before the next event is told.
    for (const text of texts) setImmediate(() => onMessage(JSON.parse(text)));
  });
}

/** Once the pipe has closed, every open and every later command is rejected. */
export function connectPipe(output: Writable, input: Readable): Pipe {
  const events = new EventEmitter();
  const openCommands = new Map<number, PromiseWithResolvers<unknown>>();
  let lastId = 0;
  let isClosed = false;

  const createClosedError = () => new Error('The browser has ended.');

  readMessages(input, ({ id, result, error, method, params, sessionId = '' }) => {
    if (id === undefined) return void events.emit(`${sessionId}/${method}`, params);
    const command = openCommands.get(id);
    openCommands.delete(id);
    if (error) command?.reject(new Error(error.message));
    else command?.resolve(result);
  });

  function close() {
    isClosed = true;
    for (const command of openCommands.values()) command.reject(createClosedError());
    openCommands.clear();
  }
  for (const stream of [input, output]) stream.on('error', () => setImmediate(close));
  input.on('close', () => setImmediate(close));

  const getSession = (sessionId?: string): Session => ({
    send<Result>(method: string, params?: object) {
      if (isClosed) return Promise.reject(createClosedError());
      const command = Promise.withResolvers<unknown>();
      lastId += 1;
      openCommands.set(lastId, command);
      output.write(JSON.stringify({ id: lastId, method, params, sessionId }) + SEPARATOR);
      return command.promise as Promise<Result>;
    },
    on: (event, listener) => void events.on(`${sessionId ?? ''}/${event}`, listener),
  });

  return { ...getSession(), getSession };
}

/** For a command to a page or browser that may be on its way out. */
export function ignoreFailure() {}
