import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { type EmojiRecord, getEmojiCode, getEmojiText, SKIN_TONE_CATEGORY } from '#common/reactions/emoji.ts';

type UnicodeEmoji = { name: string; slug: string; group: string; emoji_version: string; skin_tone_support: boolean };

/** In a text, emoji are drawn by the reader's own font, and many fonts lack the later ones. */
const LATEST_EMOJI_VERSION = 15;

const SKIN_TONES = {
  '1F3FB': 'light skin tone',
  '1F3FC': 'medium-light skin tone',
  '1F3FD': 'medium skin tone',
  '1F3FE': 'medium-dark skin tone',
  '1F3FF': 'dark skin tone',
};

/** Every person or hand of a sequence, but not the joined hands between two people. */
const TONED_PARTS = /(?!(?<=\u200D)🤝)(\p{Emoji_Modifier_Base})\uFE0F?/gu;

const getSkinVariations = (text: string) =>
  Object.fromEntries(
    Object.keys(SKIN_TONES).map((tone) => [
      tone,
      { unified: getEmojiCode(text.replace(TONED_PARTS, `$1${getEmojiText(tone)}`)) },
    ]),
  );

const toRecord = (text: string, emoji: UnicodeEmoji, order: number, shortNames: string[] = []): EmojiRecord => ({
  unified: getEmojiCode(text),
  name: emoji.name,
  short_names: [emoji.slug, ...shortNames],
  category: emoji.group,
  sort_order: order,
  ...(emoji.skin_tone_support && { skin_variations: getSkinVariations(text) }),
});

const toToneRecord = ([unified, name]: [string, string], order: number): EmojiRecord => ({
  unified,
  name,
  short_names: [],
  category: SKIN_TONE_CATEGORY,
  sort_order: order,
});

export async function readEmojiData() {
  const path = createRequire(import.meta.url).resolve('unicode-emoji-json/data-by-emoji.json');
  const byText: Record<string, UnicodeEmoji> = JSON.parse(await readFile(path, 'utf8'));
  const offered = Object.entries(byText).filter(([, emoji]) => Number(emoji.emoji_version) <= LATEST_EMOJI_VERSION);
  const { gemoji } = await import('gemoji');
  const shortNames = new Map(gemoji.map(({ emoji, names }) => [emoji, names]));
  const records = offered.map(([text, emoji], order) => toRecord(text, emoji, order, shortNames.get(text)));
  return [...records, ...Object.entries(SKIN_TONES).map(toToneRecord)];
}
