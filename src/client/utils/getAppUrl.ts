import { getPageWindow } from '../platform/environment.ts';
import { getClientConfig } from './getClientConfig.ts';

/** The application's address on the web, as others reach it: a proxy or the desktop window may give the page another. */
export const getAppUrl = (): string => getClientConfig().urlBase || (getPageWindow()?.location.origin ?? '');
