import { getPageWindow } from '../platform/environment.ts';
import { getClientConfig } from './getClientConfig.ts';

/** The application's address on the web, which is not the origin of the desktop window's page. */
export const getAppUrl = (): string => getClientConfig().apiRoot || (getPageWindow()?.location.origin ?? '');
