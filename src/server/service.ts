import fastifyStatic from '@fastify/static';
import fastify from 'fastify';
import type { Settings } from './settings.ts';

export async function startService({ host, port, pageDir }: Settings) {
  const app = fastify();
  await app.register(fastifyStatic, { root: pageDir });
  try {
    const origin = await app.listen({ host, port });
    return { origin, close: () => app.close() };
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    throw new Error(`Port ${port} is taken by another program: end that one, or set QUORVINE_PORT to a free port.`);
  }
}
