import { getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { FileMediaPlayer } from '../mediaPlayer/FileMediaPlayer.tsx';
import type { RichMediaProps } from './RichMedia.tsx';

/** Plays a sound that lies at the link's own address, as a sound file is played. */
export function SoundMedia({ element, elementId, elementEvents, preview }: RichMediaProps) {
  const url = toLinkUrl(getMedia(element)?.url);
  return (
    <>
      {preview}
      <FileMediaPlayer
        key={url}
        {...{ element, elementId, url }}
        playerId={elementId}
        playerType={FileType.AUDIO}
        isInteractive={Boolean(elementEvents)}
      />
    </>
  );
}
