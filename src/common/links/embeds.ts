import { PROVIDERS } from './linkConstants.ts';
import { MEDIA_TYPES, type MediaType } from './richMediaConstants.ts';

/** The player's address is `player` followed by what `toPath` makes of the match, and of the second to begin at. */
type EmbedRule = {
  name: string;
  mediaType: MediaType;
  page: RegExp;
  player: string;
  toPath?: (part: string, start: number) => string;
  height?: number;
};

const { VIDEO, RICH, MAP } = MEDIA_TYPES;
const EMBED_WIDTH = 640;
const WIDE_SCREEN_HEIGHT = 360;

const EMBED_RULES: readonly EmbedRule[] = [
  {
    name: PROVIDERS.YouTube,
    mediaType: VIDEO,
    page: /^(?:youtu\.be\/|(?:m\.)?youtube\.com\/(?:shorts\/|live\/|embed\/|watch\?(?:[^#]*&)?v=))([\w-]{11})/,
    player: 'https://www.youtube-nocookie.com/embed/',
    toPath: (id, start) => `${id}?autoplay=1&start=${start}`,
  },
  {
    name: PROVIDERS.Vimeo,
    mediaType: VIDEO,
    // An unlisted film has a key behind its number.
    page: /^vimeo\.com\/(\d+(?:\/[\da-f]{8,})?)/,
    player: 'https://player.vimeo.com/video/',
    toPath(film, start) {
      const [id, key] = film.split('/');
      return `${id}?autoplay=1${key ? `&h=${key}` : ''}#t=${start}s`;
    },
  },
  {
    name: PROVIDERS.Loom,
    mediaType: VIDEO,
    page: /^loom\.com\/share\/(\w+)/,
    player: 'https://www.loom.com/embed/',
    toPath: (id, start) => `${id}?t=${start}`,
  },
  {
    name: PROVIDERS.Spotify,
    mediaType: RICH,
    page: /^open\.spotify\.com\/(?:intl-\w+\/)?((?:track|album|playlist|episode|show)\/\w+)/,
    player: 'https://open.spotify.com/embed/',
    height: 300,
  },
  {
    name: PROVIDERS.SoundCloud,
    mediaType: RICH,
    page: /^(soundcloud\.com\/[\w-]+\/[\w/-]+)/,
    player: 'https://w.soundcloud.com/player/?url=',
    toPath: (page) => encodeURIComponent(`https://${page}`),
  },
  {
    name: PROVIDERS.GoogleMaps,
    mediaType: MAP,
    page: /^google(?:\.[a-z]{2,3}){1,2}\/maps\/(?:\w+\/[^@?#]*)?@(-?[\d.]+,-?[\d.]+)/,
    player: 'https://www.google.com/maps?output=embed&q=',
    height: 480,
  },
];

export const EMBED_ORIGINS = EMBED_RULES.map(({ player }) => player.split('/', 3).join('/'));

/** The second that a link to a film names, as in "t=90" or "t=1m30s". */
function getStart(url: string) {
  const [, hours = 0, minutes = 0, seconds = 0] = url.match(/[?&#]t=(?:(\d+)h)?(?:(\d+)m)?(\d+)?/) ?? [];
  return Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds);
}

/** The content fields of a link to a page whose provider offers a player. */
export function findEmbed(url: string) {
  const page = url.replace(/^https?:\/\/(www\.)?/i, '');
  for (const { name, mediaType, player, toPath = String, height = WIDE_SCREEN_HEIGHT, ...rule } of EMBED_RULES) {
    const part = page.match(rule.page)?.[1];
    if (!part) continue;
    const html = `<iframe src="${(player + toPath(part, getStart(url))).replaceAll('&', '&amp;')}"></iframe>`;
    return { provider: { name }, mediaType, media: { width: EMBED_WIDTH, height, html } };
  }
  return undefined;
}

/** Stored markup is never put into the page: only the address of a known player is taken from it. */
export function getEmbedSource(html: unknown) {
  const source = String(html)
    .match(/<iframe[^>]*\ssrc="([^"\\]+)"/)?.[1]
    .replaceAll('&amp;', '&');
  const isKnown = EMBED_RULES.some(({ player }) => source?.startsWith(player));
  return isKnown && !/(\.|%2e){2}/i.test(source ?? '') ? source : undefined;
}
