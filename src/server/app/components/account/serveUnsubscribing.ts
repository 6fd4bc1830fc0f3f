import type { FastifyInstance } from 'fastify';
import { UNSUBSCRIBE_PAGE } from '#common/api/accountApi.ts';
import type { Route } from '../../http/route.ts';
import { serveRoutes } from '../../http/serveRoutes.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { unsubscribe } from './unsubscribeRoutes.ts';

const FORM_TYPES = /^(multipart\/form-data|application\/x-www-form-urlencoded)/;

/** The query is that of the page, where people unsubscribe by a button. */
const unsubscribeAtOnce: Route = {
  method: 'POST',
  path: '',
  access: 'open',
  handle: (call) => unsubscribe({ ...call, body: { ...call.query, unsubscribeType: call.query.type } }),
};

/** Mail programs have a button of their own for the link in a mail's header. It posts a form that says nothing new. */
export const serveUnsubscribing = (app: FastifyInstance, context: ServiceContext) =>
  app.register(async (forms) => {
    forms.addContentTypeParser(FORM_TYPES, { parseAs: 'string', bodyLimit: 1024 }, (_request, _text, done) =>
      done(null, {}),
    );
    serveRoutes(forms, context, [unsubscribeAtOnce], UNSUBSCRIBE_PAGE.slice(1));
  });
