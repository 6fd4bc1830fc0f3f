import type { GuestCall, Route } from '../../http/route.ts';
import { getTemplates } from '../templates/templateRoutes.ts';
import { RELEASES } from './releases.ts';

const cmsEntry = (name: string, handle: (call: GuestCall) => unknown): Route => ({
  method: 'GET',
  path: `cms/${name}`,
  access: 'guest',
  handle,
});

/** Content that comes with the service and is the same for everybody. */
export const cmsRoutes: Route[] = [cmsEntry('releases', () => RELEASES), cmsEntry('templates', getTemplates)];
