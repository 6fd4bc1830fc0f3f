import { type ReactNode, useEffect, useState } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getMedia, getMediaType } from '#common/elements/utils/elementPropertyUtils.ts';
import { PROVIDERS } from '#common/links/linkConstants.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { getDraggedIds } from '../../reducers/draggingSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { LinkProps } from '../link/Link.tsx';
import { getAspectRatio } from '../resizing/aspectRatioUtils.ts';
import './RichMedia.scss';

const AUTO_EMBED_BLACKLIST: readonly unknown[] = [
  PROVIDERS.YouTube,
  PROVIDERS.Vimeo,
  PROVIDERS.SoundCloud,
  PROVIDERS.Loom,
  PROVIDERS.Wistia,
];

/** In milliseconds: a frame that has not loaded by then shows its own progress. */
const READY_DELAY = 2000;

const shouldAutoEmbed = (element: MaybeElement) =>
  getMediaType(element) !== MEDIA_TYPES.VIDEO &&
  !AUTO_EMBED_BLACKLIST.includes(getContentField<{ name?: string }>(element, 'provider')?.name);

function RichMediaContent({ source }: { source: string }) {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsReady(true), READY_DELAY);
    return () => clearTimeout(timer);
  }, []);

  return (
    <>
      <iframe
        title="Embedded media"
        src={source}
        sandbox="allow-scripts allow-same-origin allow-popups allow-presentation"
        allow="autoplay; encrypted-media; fullscreen; picture-in-picture"
        referrerPolicy="strict-origin"
        onLoad={() => setIsReady(true)}
      />
      {!isReady && <Spinner />}
    </>
  );
}

/** Another site's player. A video waits behind its picture until it is asked for, and a drag stops it. */
export function RichMedia({
  element,
  elementId,
  elementEvents,
  source,
  preview,
}: LinkProps & { source: string; preview: ReactNode }) {
  const [isStarted, setIsStarted] = useState(false);
  const isDragged = useAppSelector((state) => Boolean(getDraggedIds(state)?.includes(elementId)));
  if (isDragged && isStarted) setIsStarted(false);
  const isLive = elementEvents && !isDragged && (isStarted || shouldAutoEmbed(element));

  return (
    <div className="RichMedia" style={{ aspectRatio: getAspectRatio(getMedia(element)) }}>
      {preview}
      {isLive ? (
        <RichMediaContent source={source} />
      ) : (
        <Button className="play" aria-label="Play" onClickFn={() => setIsStarted(true)}>
          <Icon name="play-arrow" />
        </Button>
      )}
    </div>
  );
}
