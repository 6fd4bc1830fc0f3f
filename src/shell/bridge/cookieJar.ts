/*
 * Replaces document.cookie with a list kept as JSON in localStorage. A write parses the text,
 * checks its domain and replaces the cookie of the same name, domain and path; a read joins those
 * that have not expired.
 */
import type { ClientConfig } from '#common/config/clientConfig.ts';

declare const __clientconf: ClientConfig;

/**
 * Scripts of outside services set cookies for the domain of the web application, which is not the window's own. So the
 * window keeps them itself. This function gets there as source text, like `windowPreload`, and runs after it.
 */
export function installCookieJar() {
  type Cookie = { name: string; value?: string; domain: string; path: string; expires: number | null };
  const storeKey = '__cookieStore__';
  const { hostname } = new URL(__clientconf.urlBase);

  const read = (): Cookie[] =>
    JSON.parse(localStorage.getItem(storeKey) ?? '[]').filter(
      ({ expires }: Cookie) => expires === null || expires > Date.now(),
    );

  function split(text: string): [string, string | undefined] {
    // "b=x=y" gives "b" and "x=y". "bare" has an undefined value, unlike "a=", whose value is
    // empty.
    const [key = '', ...rest] = text.split('=');
    return [key.trim(), rest.length > 0 ? rest.join('=').trim() : undefined];
  }

  function parse(text: string): Cookie {
    const [[name, value] = [''], ...attributes] = text.split(';').map(split);
    const given = Object.fromEntries(attributes.map(([key, setting]) => [key.toLowerCase(), setting]));
    // A max-age goes before expires: 60 ends 60,000 ms from now. With neither, the date is NaN and
    // the cookie has no end.
    const end = given['max-age'] ? Date.now() + Number(given['max-age']) * 1000 : Date.parse(given.expires ?? '');
    return {
      ...given,
      name,
      value,
      domain: (given.domain || hostname).toLowerCase().replace(/^\./, ''),
      path: given.path || '/',
      expires: Number.isNaN(end) ? null : end,
    };
  }

  function write(text: string) {
    const cookie = parse(text);
    // The leading dots keep to whole labels: "boards.quorvine.test" may set "quorvine.test", but
    // not "vine.test".
    if (!`.${hostname}`.endsWith(`.${cookie.domain}`)) return;
    const isSame = ({ name, domain, path }: Cookie) =>
      name === cookie.name && domain === cookie.domain && path === cookie.path;
    // A cookie with a past end is stored too: it replaces the old one, and the next read drops it.
    localStorage.setItem(storeKey, JSON.stringify([...read().filter((other) => !isSame(other)), cookie]));
  }

  Object.defineProperty(document, 'cookie', {
    get: () =>
      read()
        .filter(({ path }) => path === '/')
        .map(({ name, value }) => (value === undefined ? name : `${name}=${value}`))
        .join('; '),
    set: write,
  });
}
