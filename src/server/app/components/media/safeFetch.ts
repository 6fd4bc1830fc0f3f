import { lookup } from 'node:dns/promises';
import { get as getHttp, type IncomingMessage } from 'node:http';
import { get as getHttps } from 'node:https';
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

type FetchRules = {
  /** In bytes. */
  maxSize: number;
  isAllowedAddress?: (address: string) => boolean;
};

/** `url` is where the redirects ended. */
type Fetched = { url: string; contentType: string; data: Buffer };

const tooLarge = () => badRequest('What lies at this address is too large.');

/** A lookup that answers just the addresses that were checked: asked again, the name might lead elsewhere. */
async function checkHost(url: URL, { isAllowedAddress = isPublicAddress }: FetchRules): Promise<LookupFunction> {
  const refusal = badRequest('This address cannot be fetched.');
  if (!/^https?:$/.test(url.protocol) || url.username || url.password) throw refusal;

  const addresses = await lookup(url.hostname.replace(/^\[|\]$/g, ''), { all: true });
  const [first] = addresses;
  if (!first || !addresses.every(({ address }) => isAllowedAddress(address))) throw refusal;
  return (_host, { all }, answer) => (all ? answer(null, addresses) : answer(null, first.address, first.family));
}

async function request(url: URL, rules: FetchRules, signal: AbortSignal) {
  const options = { lookup: await checkHost(url, rules), headers: HEADERS, agent: false, signal };
  const get = url.protocol === 'https:' ? getHttps : getHttp;
  return new Promise<IncomingMessage>((resolve, reject) => get(url, options, resolve).on('error', reject));
}

async function readBody(response: IncomingMessage, maxSize: number) {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of response) {
    size += chunk.length;
    if (size > maxSize) throw tooLarge();
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

async function fetchFollowingRedirects(address: string, rules: FetchRules): Promise<Fetched> {
  const signal = AbortSignal.timeout(TIME_LIMIT);
  let url = new URL(address);

  for (let redirects = 0; redirects <= MAX_REDIRECTS; redirects++) {
    const response = await request(url, rules, signal);
    const { statusCode = 0, headers } = response;
    if (statusCode === 200) {
      return {
        url: url.href,
        contentType: headers['content-type'] ?? '',
        data: await readBody(response, rules.maxSize),
      };
    }
    response.destroy();
    if (statusCode >= 400 || !headers.location) throw badRequest(`The address answered with status ${statusCode}.`);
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
  const file = storage.find(url);
  if (file && file.size > rules.maxSize) throw tooLarge();
  if (file) return { url, contentType: file.contentType, data: await storage.read(file) };

  return fetchFollowingRedirects(url, rules).catch((error) => {
    throw isAppError(error) ? error : badRequest('Nothing could be fetched from this address.');
  });
}
