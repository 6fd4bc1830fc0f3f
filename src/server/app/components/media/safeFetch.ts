/*
 * Fetches from, or posts to, an address that a user chose, after checking where its host name
 * leads. A fetch looks in the own storage first and goes over the network only when the address is
 * not found there. Each network request, including one caused by a redirect, passes through the
 * host check, and the connection is made with the addresses that this check saw. Redirects are
 * therefore followed by hand here, with size and content type judged on the final answer.
 */
import { lookup } from 'node:dns/promises';
import { type IncomingMessage, type OutgoingHttpHeaders, request as requestHttp } from 'node:http';
import { request as requestHttps } from 'node:https';
import type { LookupFunction } from 'node:net';
import { APP_NAME, APP_VERSION } from '#common/config/clientConfig.ts';
import { isAppError } from '#common/error/AppError.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { badRequest } from '../../http/refusals.ts';
import type { FileStorage } from '../storage/fileStorage.ts';
import { isPublicAddress } from './publicAddresses.ts';

const TIME_LIMIT = 10 * SECOND;
const MAX_REDIRECTS = 5;
const HEADERS = { 'User-Agent': `Mozilla/5.0 (compatible; ${APP_NAME}/${APP_VERSION})`, Accept: '*/*' };

export type FetchRules = {
  /** In bytes. */
  maxSize: number;
  /** Answers the beginning of what is too large, instead of refusing it. */
  isCut?: boolean;
  /** What is not wanted is answered without its data, however large it is. */
  isWanted?: (contentType: string) => boolean;
  /**
   * Takes the place of the check for public addresses, and is asked about each address that the
   * host name resolves to.
   */
  isAllowedAddress?: (address: string) => boolean;
};

type Message = { headers: OutgoingHttpHeaders; body: Buffer | null };

/** `url` is where the redirects ended. */
type Fetched = { url: string; contentType: string; data: Buffer };

const tooLarge = () => badRequest('What lies at this address is too large.');

/** A lookup that answers just the addresses that were checked: asked again, the name might lead elsewhere. */
async function checkHost(url: URL, isAllowedAddress = isPublicAddress): Promise<LookupFunction> {
  const refusal = badRequest('This address cannot be fetched.');
  if (!/^https?:$/.test(url.protocol) || url.username || url.password) throw refusal;

  // The URL keeps the brackets around an IPv6 host, which the lookup does not understand. A host
  // that is an address already comes back as it is, and so goes through the same check.
  const addresses = await lookup(url.hostname.replace(/^\[|\]$/g, ''), { all: true });
  const [first] = addresses;
  // One address that is not allowed refuses the whole host, since the connection may use any of
  // them.
  if (!first || !addresses.every(({ address }) => isAllowedAddress(address))) throw refusal;
  // Node asks either for the whole list or for a single address, and expects a different form of
  // answer for each.
  return (_host, { all }, answer) => (all ? answer(null, addresses) : answer(null, first.address, first.family));
}

type RequestOptions = Pick<FetchRules, 'isAllowedAddress'> & { signal: AbortSignal; message?: Message };

async function request(url: URL, { isAllowedAddress, signal, message }: RequestOptions) {
  const options = {
    lookup: await checkHost(url, isAllowedAddress),
    method: message ? 'POST' : 'GET',
    headers: { ...HEADERS, ...message?.headers },
    agent: false,
    signal,
  };
  const start = url.protocol === 'https:' ? requestHttps : requestHttp;
  return new Promise<IncomingMessage>((resolve, reject) =>
    start(url, options, resolve).on('error', reject).end(message?.body),
  );
}

/**
 * The size is counted as the data arrives, so no declared length is relied on and reading stops
 * soon after the limit. With a limit of 4, "hello" makes the size 5: it is refused, or cut to
 * "hell". Exactly the limit still passes.
 */
async function readBody(response: IncomingMessage, { maxSize, isCut }: FetchRules) {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of response) {
    chunks.push(chunk);
    size += chunk.length;
    if (size <= maxSize) continue;
    // Leaving the loop early also destroys the response, so the rest is not downloaded.
    if (isCut) break;
    throw tooLarge();
  }
  return Buffer.concat(chunks).subarray(0, maxSize);
}

async function fetchFollowingRedirects(address: string, rules: FetchRules): Promise<Fetched> {
  const { isWanted = () => true } = rules;
  // One signal serves all hops and the reading of the body, so redirects do not start the time
  // anew.
  const signal = AbortSignal.timeout(TIME_LIMIT);
  let url = new URL(address);

  // Counts from 0 to 5, which makes six requests: five redirects are followed, and a sixth ends in
  // the error below the loop.
  for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
    const response = await request(url, { ...rules, signal });
    const { statusCode = 0, headers } = response;
    const contentType = headers['content-type'] ?? '';
    if (statusCode === 200 && isWanted(contentType)) {
      return { url: url.href, contentType, data: await readBody(response, rules) };
    }
    // The body is not read from here on, so the connection is given up instead of being left open.
    response.destroy();
    if (statusCode === 200) return { url: url.href, contentType, data: Buffer.alloc(0) };
    // What is neither a 200 nor leads on is refused too, such as a 204 without a location.
    if (statusCode >= 400 || !headers.location) throw badRequest(`The address answered with status ${statusCode}.`);
    // A location may be relative, so it is resolved against the address that sent it. The next
    // round checks the new host.
    url = new URL(headers.location, url);
  }
  throw badRequest('The address redirects too often.');
}

/** The one way to read an address that a user has chosen. It never reaches this machine or its network. */
export async function safeFetch(
  storage: Pick<FileStorage, 'find' | 'read'>,
  url: string,
  rules: FetchRules,
): Promise<Fetched> {
  const { maxSize, isCut, isWanted = () => true } = rules;
  const file = storage.find(url);
  if (file) {
    const { contentType, size } = file;
    // This comes before the size check, so an unwanted file is answered empty even when it is too
    // large.
    if (!isWanted(contentType)) return { url, contentType, data: Buffer.alloc(0) };
    if (size > maxSize && !isCut) throw tooLarge();
    return { url, contentType, data: (await storage.read(file)).subarray(0, maxSize) };
  }

  // Refusals keep their own message. Failed lookups, broken connections, timeouts and malformed
  // addresses all get the same general one.
  return fetchFollowingRedirects(url, rules).catch((error) => {
    throw isAppError(error) ? error : badRequest('Nothing could be fetched from this address.');
  });
}

/** Hands a message to an address that somebody has chosen, with the care of `safeFetch`. Answers the status. */
export async function safePost(address: string, message: Message) {
  // Redirects are not followed: the caller gets their status like any other. Errors of the
  // connection reach the caller as they are.
  const response = await request(new URL(address), { message, signal: AbortSignal.timeout(TIME_LIMIT) });
  response.destroy();
  return response.statusCode;
}
