/**
 * The desktop window has a host name of its own, which browsers look for on this machine alone. Under 127.0.0.1 the pages
 * of all other local servers would count as the same site.
 */
export const WINDOW_HOST = 'quorvine.localhost';
