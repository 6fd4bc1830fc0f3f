import sharp from 'sharp';
import { expect, it } from 'vitest';
import { getEmojiText } from '#common/reactions/emoji.ts';
import { readEmojiData } from './emojiData.ts';
import { createEmojiPicture } from './emojiPictures.ts';

const draw = (code: string) => createEmojiPicture(code, 40);

// biome-ignore lint/complexity/useRegexLiterals: the compiler's target does not know the flag
const RECOMMENDED = new RegExp('^\\p{RGI_Emoji}$', 'v');

it('offers only sequences that Unicode recommends, in every skin tone', async () => {
  const records = await readEmojiData();
  const codes = records
    .flatMap((emoji) => [emoji, ...Object.values(emoji.skin_variations ?? {})])
    .map((e) => e.unified);

  expect(codes).toEqual(expect.arrayContaining(['1F44D', '1F44D-1F3FD', '1F3FD', '0023-FE0F-20E3']));
  expect(codes.filter((code) => !RECOMMENDED.test(getEmojiText(code)))).toEqual([]);
});

it('knows the short names by which people look for emoji', async () => {
  const records = await readEmojiData();
  expect(records.find(({ short_names }) => short_names.includes('tada'))?.unified).toBe('1F389');
});

it('has a picture of its own for sequences and flags, and none for what is no emoji', async () => {
  const pictures = await Promise.all(['1F468-200D-1F469-200D-1F467', '1F1E9-1F1EA', '1F44D', '1F44D-1F3FD'].map(draw));
  expect(new Set(pictures.map((picture) => picture?.toString('base64'))).size).toBe(4);
  for (const picture of pictures) {
    const { width, height, channels } = await sharp(picture).metadata();
    expect([width, height, channels]).toEqual([40, 40, 4]);
    // The drawing reaches into the middle, and leaves the corner free.
    const { data } = await sharp(picture).raw().toBuffer({ resolveWithObject: true });
    expect([data[3], data[4 * (20 * 40 + 20) + 3]]).toEqual([0, 255]);
  }
  expect(await Promise.all(['1F44D-1F389', '0041', 'x'].map(draw))).toEqual([undefined, undefined, undefined]);
});
