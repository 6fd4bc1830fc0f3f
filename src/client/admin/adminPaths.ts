import { withQuery } from '../routing/locationUtils.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';

export const getAdminPath = (...segments: string[]) =>
  [ROUTE_PATHS.ADMIN, ...segments.map(encodeURIComponent)].join('/');

export const getAdminElementPath = (elementId: string, reason?: string) =>
  withQuery(getAdminPath('elements', elementId), { reason });
