import { expect, it } from 'vitest';
import { getEmojiText } from '#common/reactions/emoji.ts';
import { readEmojiData } from './emojiData.ts';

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
