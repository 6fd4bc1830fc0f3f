import { getEmojiText } from '#common/reactions/emoji.ts';
import './EmojiImage.scss';

/** A square of `--emoji-size`, drawn by the emoji font. */
export function EmojiImage({ emojiCode }: { emojiCode?: string }) {
  const text = getEmojiText(emojiCode);
  return text && <span className="EmojiImage">{text}</span>;
}
