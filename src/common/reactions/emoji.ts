export const EMOJI_PICTURES_PATH = '/emoji-assets';
export const EMOJI_DATA_PATH = `${EMOJI_PICTURES_PATH}/data.json`;

/** Both names stand for the one set that this service has. */
export const EMOJI_STYLES = { MAC: 'apple', OTHER: 'twitter' } as const;

/** The category of the skin tones themselves. */
export const SKIN_TONE_CATEGORY = 'Component';

export type EmojiRecord = {
  /** The emoji's code: hexadecimal code points in upper case, joined by hyphens. */
  unified: string;
  name: string;
  short_names: string[];
  category: string;
  sort_order: number;
  /** The emoji in each skin tone, by the code of the tone. */
  skin_variations?: Record<string, { unified: string }>;
};

const EMOJI_CODE = /^[0-9a-f]{1,6}(-[0-9a-f]{1,6}){0,15}$/i;
const LAST_CODE_POINT = 0x10ffff;

/** Codes come from stored content and from other people: a malformed one gives no text. */
export function getEmojiText(code = '') {
  if (!EMOJI_CODE.test(code)) return '';
  const points = code.split('-').map((point) => Number.parseInt(point, 16));
  return points.every((point) => point <= LAST_CODE_POINT) ? String.fromCodePoint(...points) : '';
}

export const getEmojiCode = (text: string) =>
  [...text].map((point) => point.codePointAt(0)?.toString(16).toUpperCase().padStart(4, '0')).join('-');
