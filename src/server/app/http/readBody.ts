import type { FastifyRequest } from 'fastify';
import { badRequest } from './refusals.ts';
import { JsonText } from './route.ts';

/** Of each character as many as are parsed in a few seconds: brackets begin an object or a list, colons end a name. */
const MAX_COUNTS = { '[': 2e6, '{': 1e6, ':': 1.5e6, '"': 8e6, ',': 1e7 };

function hasMoreThan(max: number, character: string, text: string) {
  let count = 0;
  for (let at = text.indexOf(character); at >= 0 && count <= max; at = text.indexOf(character, at + 1)) count += 1;
  return count > max;
}

/**
 * Whether the JSON text would hold everybody up: 60 MB of text are parsed at once, the same of braces in 16 seconds, and
 * of names that all differ in nearly as many.
 */
export const isSlowToParse = (json: string) =>
  Object.entries(MAX_COUNTS).some(([character, max]) => json.length > max && hasMoreThan(max, character, json));

/** To be called when it is the sender's turn. */
export async function readBody(request: FastifyRequest) {
  const { body, server } = request;
  if (!(body instanceof JsonText)) return body;
  // Clients name JSON as the type of a DELETE or POST that has no body.
  if (body.text === '') return {};
  if (isSlowToParse(body.text)) throw badRequest('The request holds too much at once.', 413);
  const parse = server.getDefaultJsonParser('error', 'error');
  return new Promise((resolve, reject) => {
    parse(request, body.text, (error, value) => (error ? reject(error) : resolve(value)));
  });
}
