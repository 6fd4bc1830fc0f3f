import { createReadStream } from 'node:fs';

/** In bytes. Whoever writes with letters beyond ASCII has used one by then. */
const SAMPLE_SIZE = 1e6;

/** Texts from older programs are not in UTF-8. One with a byte-order mark is read by that, whatever is said here. */
export async function readCharset(path: string) {
  const decoder = new TextDecoder('utf-8', { fatal: true });
  try {
    for await (const chunk of createReadStream(path, { end: SAMPLE_SIZE })) decoder.decode(chunk, { stream: true });
    return 'utf-8';
  } catch (error) {
    if (error instanceof TypeError) return 'windows-1252';
    throw error;
  }
}
