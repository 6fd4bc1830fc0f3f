import { useEffect, useState, useSyncExternalStore } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getMedia } from '#common/elements/utils/elementPropertyUtils.ts';
import { getEmbedSource } from '#common/links/embeds.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { Spinner } from '../../components/loaders/Spinner.tsx';

/** The spinner goes after this time: a frame that has not loaded by then shows its own progress. */
const READY_DELAY = 2 * SECOND;

export type RichMediaContentProps = { element: MaybeElement };

function subscribeToNetwork(onChange: () => void) {
  window.addEventListener('online', onChange);
  return () => window.removeEventListener('online', onChange);
}

export const RichMediaErrorOverlay = () => (
  <div className="RichMediaOverlay RichMediaErrorOverlay" role="alert">
    <Icon name="error-alert" />
    Sorry, this media cannot be played
  </div>
);

function RichMediaIFrameContent({ source }: { source: string }) {
  const [isReady, setIsReady] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsReady(true), READY_DELAY);
    return () => clearTimeout(timer);
  }, []);

  return (
    <>
      <iframe
        className="RichMediaContent RichMediaIFrameContent"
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

/** The player of a known provider. */
export function RichMediaContent({ element }: RichMediaContentProps) {
  // A frame does not tell when it fails, so only the want of a network is known.
  const isOnline = useSyncExternalStore(subscribeToNetwork, () => navigator.onLine);
  const source = getEmbedSource(getMedia(element)?.html);
  return source && isOnline ? <RichMediaIFrameContent source={source} /> : <RichMediaErrorOverlay />;
}
