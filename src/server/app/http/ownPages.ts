import { WINDOW_HOST } from '#common/config/windowHost.ts';
import type { Settings } from '../../settings.ts';

/**
 * The pages that call the service from another origin: the desktop window, whose port differs from user to user, and the
 * page of a developer. Any other web site could sign up, and send files, on its visitor's own machine.
 */
export const createOwnPageTest =
  ({ devPage }: Pick<Settings, 'devPage'>) =>
  (origin = '') =>
    URL.parse(origin)?.hostname === WINDOW_HOST || origin === devPage;

export type IsOwnPage = ReturnType<typeof createOwnPageTest>;
