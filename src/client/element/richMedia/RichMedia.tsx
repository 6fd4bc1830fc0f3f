import { type ComponentType, type ReactNode, useEffect, useRef, useState } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getMedia, getMediaType } from '#common/elements/utils/elementPropertyUtils.ts';
import { PROVIDERS } from '#common/links/linkConstants.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';
import { useKeepWhilePlaying } from '../../canvas/layout/playingElements.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { getAspectRatio } from '../../components/images/aspectRatioUtils.ts';
import { getLocationPathname } from '../../routing/routingSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import type { LinkProps } from '../link/Link.tsx';
import { claimSound } from '../mediaPlayer/soundClaim.ts';
import { RichMediaContent, type RichMediaContentProps } from './RichMediaContent.tsx';
import './RichMedia.scss';

const AUTO_EMBED_BLACKLIST: readonly unknown[] = [
  PROVIDERS.YouTube,
  PROVIDERS.Vimeo,
  PROVIDERS.SoundCloud,
  PROVIDERS.Loom,
  PROVIDERS.Wistia,
];

const shouldAutoEmbed = (element: MaybeElement) =>
  getMediaType(element) !== MEDIA_TYPES.VIDEO &&
  !AUTO_EMBED_BLACKLIST.includes(getContentField<{ name?: string }>(element, 'provider')?.name);

/** The press starts the media and nothing else: the keys that follow are meant for the player, not for the link. */
const RichMediaPreviewOverlay = ({ onClick }: { onClick: () => void }) => (
  <Button
    className="RichMediaOverlay RichMediaPreviewOverlay circle-hit-area circle"
    aria-label="Play"
    onMouseDown={markEventAsHandled}
    onClickFn={(event) => {
      event.stopPropagation();
      onClick();
    }}
  >
    <Icon name="play-arrow" />
  </Button>
);

export type RichMediaProps = LinkProps & {
  /** The view that shows what stands behind the link. */
  ContentComponent?: ComponentType<RichMediaContentProps>;
  preview: ReactNode;
};

/** Media of another site. A video waits behind its picture until it is asked for; a drag or a modal stops it. */
export function RichMedia({ ContentComponent = RichMediaContent, preview, ...props }: RichMediaProps) {
  const { element, elementId, elementEvents } = props;
  const [startedAt, setStartedAt] = useState<string>();
  const path = useAppSelector(getLocationPathname);
  const isDragged = useAppSelector((state) => getDraggedIds(state).includes(elementId));
  if (startedAt && (isDragged || startedAt !== path)) setStartedAt(undefined);
  const isAutoEmbedded = shouldAutoEmbed(element);
  const isLive = elementEvents && !isDragged && (startedAt || isAutoEmbedded);
  const mediaRef = useRef<HTMLDivElement>(null);
  useKeepWhilePlaying(elementId, Boolean(startedAt));

  // Only a press starts a film. The player then takes the keyboard, which would go to whatever is selected.
  useEffect(() => {
    if (startedAt) mediaRef.current?.querySelector<HTMLElement>('iframe, video')?.focus({ preventScroll: true });
  }, [startedAt]);

  function start() {
    // Another site's player can only be silenced by taking it away.
    claimSound(setStartedAt, () => setStartedAt(undefined));
    setStartedAt(path);
  }

  return (
    <div
      ref={mediaRef}
      className="RichMedia"
      style={{ aspectRatio: getAspectRatio(props.tempSize?.media ?? getMedia(element)) }}
    >
      <div className={isAutoEmbedded ? 'RichMediaDragPreview' : 'RichMediaPreviewImage'}>{preview}</div>
      {isLive ? <ContentComponent element={element} /> : <RichMediaPreviewOverlay onClick={start} />}
      {/* Until it is chosen, a map that nobody has started lets the board be scrolled and the link be dragged. */}
      {isLive && !startedAt && props.isEditable && !props.isSingleSelected && <div className="mouse-blocker" />}
    </div>
  );
}
