import type { IncomingMessage, ServerResponse } from 'node:http';
import { setImmediate as letOthersRun } from 'node:timers/promises';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { CUSTOM_HTTP_HEADERS } from '#common/utils/http/httpConstants.ts';
import type { Session } from '../components/sessions/sessionStore.ts';
import { requirePlain } from '../parsers.ts';
import type { ServiceContext } from '../serviceContext.ts';
import { createTurns } from '../turns.ts';
import { waitForTurn, workFor } from '../workingTime.ts';
import { getNetwork } from './callerAddress.ts';
import { createAnswerCompressor } from './compressAnswer.ts';
import { STRANGERS_BODY_LIMIT } from './httpServer.ts';
import { readFields, readList } from './input.ts';
import { readBody } from './readBody.ts';
import { badRequest, credentialsRequired, tooManyRequests } from './refusals.ts';
import { Binary, type GuestCall, JsonText, Redirect, type Route } from './route.ts';
import { MAX_SENT, takeSendingRoom } from './sendingRoom.ts';
import { endWhenLate } from './timeLimit.ts';

type Request = FastifyRequest<{ Params: GuestCall['params'] }>;

const MAX_USER_AGENT_LENGTH = 500;

const turns = createTurns();
let lastBegun = Promise.resolve();

/** Edits come in between two requests, also when a whole class opens a large board at once. */
function letOthersWork() {
  lastBegun = lastBegun.then(() => letOthersRun());
  return lastBegun;
}

/** Many requests of one person are begun one after the other, and those of all others between them. */
const beginInTurn = <Result>(person: string, begin: () => Promise<Result>) =>
  new Promise<Result>((resolve, reject) => {
    turns.take(person, async () => {
      await waitForTurn(person);
      await letOthersWork();
      await begin().then(resolve, reject);
    });
  });

type OpenRoute = Extract<Route, { access: string }>;

const isOpen = (route: Route, { headers }: FastifyRequest): route is OpenRoute =>
  route.access === 'open' || (route.access === 'guest' && !headers.authorization);

/** The sessions behind requests that are under way. */
const sessions = new WeakMap<FastifyRequest, Session>();

const getCaller = ({ getCallerAddress }: ServiceContext, request: FastifyRequest) =>
  sessions.get(request)?.userId ?? getNetwork(getCallerAddress(request.raw));

function countSent(message: IncomingMessage | ServerResponse, person: string, length: number) {
  // What has been broken off meanwhile would never give its room back.
  if (message.destroyed) return;
  const giveBack = takeSendingRoom(person, length, () => message.destroy());
  if (!giveBack) throw tooManyRequests('Please wait until your other files are sent.');
  message.once('close', giveBack);
}

/** Nothing large is read of anybody who has not shown a good token. */
async function admit(context: ServiceContext, route: Route, request: FastifyRequest) {
  const { headers, raw } = request;
  const isUnmeasured = headers['transfer-encoding'] !== undefined;
  const length = isUnmeasured ? MAX_SENT : Number(headers['content-length'] ?? 0);
  const session = await context.sessions.authenticate(headers.authorization?.match(/^Bearer (.+)$/i)?.[1]);
  if (session) {
    countSent(raw, session.userId, length);
    sessions.set(request, session);
    return endWhenLate(raw, length);
  }
  if (!isOpen(route, request)) throw credentialsRequired();
  if (isUnmeasured) throw badRequest('The length of the request is missing.', 411);
  if (length > STRANGERS_BODY_LIMIT) throw badRequest('The request is too large.', 413);
}

async function readCall(context: ServiceContext, request: Request, reply: FastifyReply): Promise<GuestCall> {
  const { headers, params } = request;
  const ip = context.getCallerAddress(request.raw);
  const known = sessions.get(request);
  const caller = getCaller(context, request);
  const body = readFields(await workFor(caller, () => readBody(request)));
  const query = readFields(request.query);
  requirePlain(body);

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
    origin: { ip, userAgent: headers['user-agent']?.slice(0, MAX_USER_AGENT_LENGTH) },
    cookie: headers.cookie,
    filesOrigin: context.getFilesOrigin(request.hostname),
    session,
    user: session && context.users.get(session.userId),
    holder: context.permissionTokens.getHolder(session, claims),
    caller,
    setHeaders: (values) => reply.headers(values),
  };
}

function runHandler(route: Route, call: GuestCall, request: FastifyRequest) {
  const { session, user } = call;
  if (session && user) return route.handle({ ...call, session, user });
  if (isOpen(route, request)) return route.handle(call);
  throw credentialsRequired();
}

export function serveRoutes(app: FastifyInstance, context: ServiceContext, routes: readonly Route[], prefix = 'api') {
  const compressAnswer = createAnswerCompressor(context.getCallerAddress);
  const countAnswer = async (request: FastifyRequest, reply: FastifyReply, answer: unknown) => {
    if (typeof answer === 'string' || Buffer.isBuffer(answer))
      countSent(reply.raw, getCaller(context, request), answer.length);
    return answer;
  };
  for (const route of routes) {
    app.route<{ Params: GuestCall['params'] }>({
      method: route.method,
      url: `/${prefix}/${route.path}`,
      bodyLimit: MAX_SENT,
      onRequest: (request) => admit(context, route, request),
      onSend: [compressAnswer, countAnswer],
      async handler(request, reply) {
        reply.header('Cache-Control', 'no-store');
        const { answering } = await beginInTurn(getCaller(context, request), async () => {
          const call = await readCall(context, request, reply);
          // The next request does not wait for what this one waits for, such as an export.
          return { answering: workFor(call.caller, () => runHandler(route, call, request)) };
        });
        const answer = await answering;
        if (answer instanceof Redirect) return reply.redirect(answer.url);
        if (answer instanceof Binary) return reply.type(answer.contentType).send(answer.data);
        return answer instanceof JsonText ? reply.type('application/json').send(answer.text) : answer;
      },
    });
  }
}
