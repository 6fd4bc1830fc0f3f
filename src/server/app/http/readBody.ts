import type { FastifyRequest } from 'fastify';
import { badRequest } from './refusals.ts';
import { JsonText } from './route.ts';

/** Each may begin an object or a list of its own. So many are parsed in about a second. */
const MAX_BRACKETS = 2e6;

/** Whether the JSON text would hold everybody up: 60 MB of text are parsed at once, the same of braces in 16 seconds. */
export function hasTooManyBrackets(json: string) {
  let count = 0;
  for (const bracket of ['[', '{'])
    for (let at = json.indexOf(bracket); at >= 0; at = json.indexOf(bracket, at + 1)) {
      count += 1;
      if (count > MAX_BRACKETS) return true;
    }
  return false;
}

/** To be called when it is the sender's turn. */
export async function readBody(request: FastifyRequest) {
  const { body, server } = request;
  if (!(body instanceof JsonText)) return body;
  // Clients name JSON as the type of a DELETE or POST that has no body.
  if (body.text === '') return {};
  if (hasTooManyBrackets(body.text)) throw badRequest('The request holds too much at once.', 413);
  const parse = server.getDefaultJsonParser('error', 'error');
  return new Promise((resolve, reject) => {
    parse(request, body.text, (error, value) => (error ? reject(error) : resolve(value)));
  });
}
