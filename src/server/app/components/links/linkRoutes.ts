import { findEmbed } from '#common/links/embeds.ts';
import { getHostText, toLinkUrl } from '#common/links/linkUtils.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { runPictureJob } from '../media/pictures/runPictureJob.ts';
import { createImageRecord } from '../media/renditions.ts';
import { safeFetch } from '../media/safeFetch.ts';
import { readFileMetadata, readPageMetadata } from './pageMetadata.ts';

/** In bytes. */
const FETCH_RULES = { maxSize: 10e6 };
const ICO_SIGNATURE = '00000100';
/** In bytes. */
const MAX_ICO_SIZE = 200e3;

/** What describes a page stands at its start, and of any other file only the kind is of interest. */
const PAGE_RULES = { maxSize: 1e6, isCut: true, isWanted: (contentType: string) => contentType.includes('html') };

/** In pixels: the proportions that most films have. */
const FILM_SIZE = { width: 640, height: 360 };

type PageFacts = { pageUrl?: string } & Partial<
  ReturnType<typeof readPageMetadata> & ReturnType<typeof readFileMetadata>
>;

async function readPage({ storage }: UserCall, url: string): Promise<PageFacts> {
  const page = await safeFetch(storage, url, PAGE_RULES).catch(() => undefined);
  if (!page) return {};
  const facts = page.contentType.includes('html') ? readPageMetadata(page) : readFileMetadata(page);
  return { ...facts, pageUrl: page.url };
}

/** Pictures are copied, so that the site does not learn who looks at the board. */
async function copyPicture({ storage, filesOrigin, caller }: UserCall, url: string) {
  const { data } = await safeFetch(storage, url, FETCH_RULES);
  return createImageRecord(storage, data, { person: caller, imageType: IMAGE_TYPES.LINK, filesOrigin });
}

async function copyFavicon({ storage, filesOrigin, caller }: UserCall, url: string) {
  const { data } = await safeFetch(storage, url, FETCH_RULES);
  const file = { filesOrigin, uploadedBy: caller };
  // ICO is the commonest format of these icons, and only browsers read it.
  if (data.toString('hex', 0, 4) === ICO_SIGNATURE && data.length <= MAX_ICO_SIZE) {
    return storage.add(data, { ...file, name: 'favicon.ico', contentType: 'image/x-icon' });
  }
  const icon = await runPictureJob(caller, 'createIcon', data);
  return storage.add(icon, { ...file, name: 'favicon.png', contentType: 'image/png' });
}

/** Answers a link's content fields. A page that cannot be read is still a link, named after its host. */
async function describeLink(call: UserCall) {
  const url = toLinkUrl(readText(call.body, 'url'));
  const host = url && getHostText(url)?.replace(/^www\./i, '');
  if (!url || !host) throw badRequest('This is no web address.');
  call.fetchLimit.requireTurn(call.user._id);

  const { title = host, description, siteName = host, pageUrl = url, ...page } = await readPage(call, url);
  const { imageUrl, iconUrl, playerType } = page;
  const [image, favicon] = await Promise.all([
    imageUrl && copyPicture(call, imageUrl).catch(() => undefined),
    iconUrl && copyFavicon(call, iconUrl).catch(() => undefined),
  ]);
  return {
    link: { url, title, description },
    provider: { name: siteName },
    mediaType: image ? MEDIA_TYPES.IMAGE : MEDIA_TYPES.NO_MEDIA,
    image,
    favicon,
    ...(playerType && { mediaType: playerType, media: { ...(playerType === MEDIA_TYPES.VIDEO && FILM_SIZE), url } }),
    // A shortened address is embedded as the page to which it leads.
    ...(findEmbed(url) ?? findEmbed(pageUrl)),
  };
}

export const linkRoutes: Route[] = [{ method: 'POST', path: 'link', handle: describeLink }];
