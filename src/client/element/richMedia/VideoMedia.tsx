import { useState } from 'react';
import { getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { keepPlayerKeys } from '../../utils/react/controlEvents.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { RichMedia, type RichMediaProps } from './RichMedia.tsx';
import { RichMediaContent, type RichMediaContentProps, RichMediaErrorOverlay } from './RichMediaContent.tsx';

/** Plays a film that lies at the link's own address; every other video by its provider's player. */
function VideoPlayer({ element }: RichMediaContentProps) {
  const [hasFailed, setHasFailed] = useState(false);
  const url = toLinkUrl(getMedia(element)?.url);
  if (!url) return <RichMediaContent element={element} />;
  if (hasFailed) return <RichMediaErrorOverlay />;

  return (
    // biome-ignore lint/a11y/useMediaCaption: the film is somebody else's
    <video
      className="VideoPlayer"
      src={url}
      autoPlay
      controls
      playsInline
      data-no-drag
      onMouseDown={markEventAsHandled}
      onClick={stopEventPropagation}
      onDoubleClick={stopEventPropagation}
      tabIndex={0}
      onKeyDown={keepPlayerKeys}
      onError={() => setHasFailed(true)}
    />
  );
}

export const VideoMedia = (props: RichMediaProps) => <RichMedia {...props} ContentComponent={VideoPlayer} />;
