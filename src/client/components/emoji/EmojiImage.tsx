import { useState } from 'react';
import { EMOJI_PICTURES_PATH, EMOJI_STYLES, getEmojiText } from '#common/reactions/emoji.ts';
import { isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import './EmojiImage.scss';

export const getEmojiStyle = () => (isPlatformMac(platformSingleton) ? EMOJI_STYLES.MAC : EMOJI_STYLES.OTHER);

/** A square of `--emoji-size`. Where the picture does not load, the emoji font draws it. */
export function EmojiImage({ emojiCode = '' }: { emojiCode?: string }) {
  const [failedCode, setFailedCode] = useState<string>();
  const text = getEmojiText(emojiCode);
  if (!text) return null;
  if (failedCode === emojiCode) return <span className="EmojiImage fallback">{text}</span>;

  const address = `${getClientConfig().apiRoot ?? ''}${EMOJI_PICTURES_PATH}/${getEmojiStyle()}/${emojiCode.toLowerCase()}`;
  return (
    <img
      className="EmojiImage"
      src={`${address}@2x.png`}
      srcSet={`${address}.png 1x, ${address}@2x.png 2x`}
      alt={text}
      loading="lazy"
      draggable={false}
      onError={() => setFailedCode(emojiCode)}
    />
  );
}
