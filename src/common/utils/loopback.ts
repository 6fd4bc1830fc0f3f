const LOOPBACK_HOST = /^(localhost|::1|\[::1\]|(::ffff:)?127(\.\d{1,3}){3})$/i;

/** Takes a host name or an address, without a port. */
export const isLoopbackHost = (host: string) => LOOPBACK_HOST.test(host);
