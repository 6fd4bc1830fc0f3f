import { setImmediate as letOthersRun } from 'node:timers/promises';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import { requireShallow } from '../parsers.ts';
import type { ServiceContext } from '../serviceContext.ts';
import { createTurns } from '../turns.ts';
import { readFields, readList } from './input.ts';
import { credentialsRequired } from './refusals.ts';
import { Binary, type GuestCall, JsonText, Redirect, type Route } from './route.ts';

type Request = FastifyRequest<{ Params: GuestCall['params'] }>;

const turns = createTurns();
let lastBegun = Promise.resolve();

/** Edits come in between two requests, also when a whole class opens a large board at once. */
function letOthersWork() {
  lastBegun = lastBegun.then(() => letOthersRun());
  return lastBegun;
}

/** Many requests of one person begin one after the other, and those of all others between them. */
const takeTurn = (person: string) =>
  new Promise<void>((begin) => void turns.take(person, () => letOthersWork().then(begin)));

async function readCall(context: ServiceContext, request: Request, reply: FastifyReply): Promise<GuestCall> {
  const { headers, params, ip } = request;
  const query = readFields(request.query);
  const body = readFields(request.body);
  requireShallow(body);

  const known = await context.sessions.authenticate(headers.authorization?.match(/^Bearer (.+)$/i)?.[1]);
  await takeTurn(known?.userId ?? ip);
  const session = known && context.sessions.get(known.sid);
  const claims = await context.permissionTokens.present(session, [
    ...readList(headers, CUSTOM_HTTP_HEADERS.PERMISSION_TOKENS),
    ...readList(query, 'tokens'),
    ...readList(query, 'permissionTokens'),
    ...readList(body, 'tokens'),
  ]);

  return {
    ...context,
    params,
    query,
    body,
    origin: { ip, userAgent: headers['user-agent'] },
    filesOrigin: `${request.protocol}://${request.hostname}:${context.getFilesPort()}`,
    session,
    user: session && context.users.get(session.userId),
    holder: context.permissionTokens.getHolder(session, claims),
    setHeaders: (values) => reply.headers(values),
  };
}

function runHandler(route: Route, call: GuestCall, hasToken: boolean) {
  const { session, user } = call;
  if (session && user) return route.handle({ ...call, session, user });
  if (route.access === 'open' || (route.access === 'guest' && !hasToken)) return route.handle(call);
  throw credentialsRequired();
}

export function serveRoutes(app: FastifyInstance, context: ServiceContext, routes: readonly Route[], prefix = 'api') {
  for (const route of routes) {
    app.route({
      method: route.method,
      url: `/${prefix}/${route.path}`,
      async handler(request: Request, reply) {
        reply.header('Cache-Control', 'no-store');
        const call = await readCall(context, request, reply);
        const answer = await runHandler(route, call, Boolean(request.headers.authorization));
        if (answer instanceof Redirect) return reply.redirect(answer.url);
        if (answer instanceof Binary) return reply.type(answer.contentType).send(answer.data);
        return answer instanceof JsonText ? reply.type('application/json').send(answer.text) : answer;
      },
    });
  }
}
