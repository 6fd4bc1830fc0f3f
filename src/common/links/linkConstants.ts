export const LINK_DISPLAY_NAME = 'Link';

/** A preview picture is always shown in these proportions. */
export const LINK_PREVIEW_SIZE = { width: 676, height: 380 } as const;

/** The kinds of link that have an icon and a toolbar entry of their own. */
export const LINK_ELEMENT_LINK_TYPES = { AUDIO: 'AUDIO', VIDEO: 'VIDEO', MAP: 'MAP' } as const;

/** The names are spelt exactly as link previews give them in `provider.name`. */
export const PROVIDERS = {
  Airtable: 'Airtable',
  Behance: 'Behance',
  CodePen: 'CodePen',
  ConvertKit: 'ConvertKit',
  Facebook: 'Facebook',
  Figma: 'Figma',
  GitHub: 'GitHub',
  Google: 'Google',
  GoogleDocs: 'Google Docs',
  GoogleMaps: 'Google Maps',
  Gumroad: 'Gumroad',
  IndieGoGo: 'IndieGoGo',
  Instagram: 'instagram',
  Kickstarter: 'Kickstarter',
  LinkedIn: 'linkedin',
  Loom: 'Loom',
  MarvelApp: 'MarvelApp',
  OverflowIO: 'Overflow.io',
  ProductHunt: 'Product Hunt',
  Reddit: 'reddit',
  SmugMug: 'SmugMug',
  SoundCloud: 'SoundCloud',
  Spotify: 'Spotify',
  Tumblr: 'Tumblr',
  TwitchTV: 'Twitch.tv',
  Twitter: 'Twitter',
  Typeform: 'Typeform',
  Vimeo: 'Vimeo',
  Wistia: 'Wistia, Inc.',
  YouTube: 'YouTube',
} as const;
