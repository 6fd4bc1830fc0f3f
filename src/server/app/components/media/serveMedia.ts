import fastifyMultipart from '@fastify/multipart';
import type { FastifyInstance } from 'fastify';
import { MAX_IMAGE_SIZE } from '#common/files/fileConstants.ts';
import type { Route } from '../../http/route.ts';
import { serveRoutes } from '../../http/serveRoutes.ts';
import type { ServiceContext } from '../../serviceContext.ts';
import { exportRoutes } from '../exports/exportRoutes.ts';
import { linkRoutes } from '../links/linkRoutes.ts';
import { imageRoutes } from './imageRoutes.ts';

/** Everything under `/media/`. */
export const MEDIA_ROUTES: readonly Route[] = [
  ...exportRoutes,
  ...imageRoutes,
  ...linkRoutes,
  // No other site shows previews of this service's boards, so there is none to prepare.
  { method: 'GET', path: 'preview/:boardId', access: 'guest', handle: () => ({}) },
];

export const serveMedia = (app: FastifyInstance, context: ServiceContext) =>
  app.register(async (media) => {
    const limits = { fileSize: MAX_IMAGE_SIZE, files: 1, fields: 5 };
    await media.register(fastifyMultipart, { attachFieldsToBody: 'keyValues', limits });
    serveRoutes(media, context, MEDIA_ROUTES, 'media');
  });
