import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getMedia, getMediaType } from '#common/elements/utils/elementPropertyUtils.ts';
import { PROVIDERS } from '#common/links/linkConstants.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';
import { useKeepWhilePlaying } from '../../canvas/layout/playingElements.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';
import { getDraggedIds } from '../../reducers/draggingSelector.ts';
import { getLocationPathname } from '../../routing/routingSelector.ts';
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

function subscribeToNetwork(onChange: () => void) {
  window.addEventListener('online', onChange);
  return () => window.removeEventListener('online', onChange);
}

function RichMediaContent({ source }: { source: string }) {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsReady(true), READY_DELAY);
    return () => clearTimeout(timer);
  }, []);

  // A frame does not tell when it fails, so only the want of a network is known.
  const isOnline = useSyncExternalStore(subscribeToNetwork, () => navigator.onLine);
  if (!isOnline) {
    return (
      <div className="RichMediaErrorOverlay" role="alert">
        <Icon name="error-alert" />
        Sorry, this media cannot be played
      </div>
    );
  }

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

/** Another site's player. A video waits behind its picture until it is asked for; a drag or a modal stops it. */
export function RichMedia(props: LinkProps & { source: string; preview: ReactNode }) {
  const { element, elementId, elementEvents, source, preview } = props;
  const [startedAt, setStartedAt] = useState<string>();
  const path = useAppSelector(getLocationPathname);
  const isDragged = useAppSelector((state) => Boolean(getDraggedIds(state)?.includes(elementId)));
  if (startedAt && (isDragged || startedAt !== path)) setStartedAt(undefined);
  const isLive = elementEvents && !isDragged && (startedAt || shouldAutoEmbed(element));
  useKeepWhilePlaying(elementId, Boolean(startedAt));

  return (
    <div className="RichMedia" style={{ aspectRatio: getAspectRatio(getMedia(element)) }}>
      {preview}
      {isLive ? (
        <RichMediaContent source={source} />
      ) : (
        <Button className="play" aria-label="Play" onClickFn={() => setStartedAt(path)}>
          <Icon name="play-arrow" />
        </Button>
      )}
      {/* Until it is chosen, a map that nobody has started lets the board be scrolled and the link be dragged. */}
      {isLive && !startedAt && props.isEditable && !props.isSingleSelected && <div className="mouse-blocker" />}
    </div>
  );
}
