import { readText } from '../../http/input.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { getTemplates } from '../templates/templateRoutes.ts';
import { RELEASES } from './releases.ts';
import { getMostRelevantSegment, SEGMENTS } from './segments.ts';

const cmsEntry = (name: string, handle: (call: GuestCall) => unknown): Route => ({
  method: 'GET',
  path: `cms/${name}`,
  access: 'guest',
  handle,
});

/** Content that comes with the service and is the same for everybody. */
export const cmsRoutes: Route[] = [
  cmsEntry('releases', () => RELEASES),
  cmsEntry('templates', getTemplates),
  cmsEntry('segments', () => SEGMENTS),
  cmsEntry('segments/most-relevent', ({ query }) =>
    getMostRelevantSegment(readText(query, 'segments')?.split(',') ?? []),
  ),
];
