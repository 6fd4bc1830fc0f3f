import { clamp } from 'es-toolkit';
import { type ComponentProps, type KeyboardEvent, useState } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import type { MediaPlayerType } from '#common/files/fileTypeUtils.ts';
import { useKeepWhilePlaying } from '../../canvas/layout/playingElements.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { FloatingPanel } from '../../components/tooltips/FloatingPanel.tsx';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { keepKeys, keepPlayerKeys } from '../../utils/react/controlEvents.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import { FileMediaScrubberBar } from './FileMediaScrubberBar.tsx';
import { formatDuration } from './formatDuration.ts';
import { useMediaPlayer } from './useMediaPlayer.ts';
import './FileMediaPlayer.scss';

/** The controls neither select, open, drag nor write into the element. */
const OWN_EVENTS = {
  'data-no-drag': true,
  onMouseDown: markEventAsHandled,
  onClick: stopEventPropagation,
  onDoubleClick: stopEventPropagation,
  onKeyDown: keepPlayerKeys,
};

type ControlProps = {
  id?: string;
  className?: string;
  label: string;
  icon: ComponentProps<typeof Icon>['name'];
  onClick: () => void;
};

const Control = ({ id, className, label, icon, onClick }: ControlProps) => (
  <Button id={id} className={classNames('control-button', className)} aria-label={label} onClickFn={onClick}>
    <Icon name={icon} />
  </Button>
);

const FileMediaPlayerDuration = ({ time, duration }: { time: number; duration: number }) => (
  <span className="FileMediaPlayerDuration">
    {formatDuration(time, duration)} / {formatDuration(duration, duration)}
  </span>
);

const getVolumeIconName = (volume: number) => (volume > 0 ? 'media-player-volume-loud' : 'media-player-volume-mute');

const VOLUME_STEP = 0.1;

type VolumeProps = {
  playerId: string;
  volume: number;
  muted: boolean;
  setSound: ReturnType<typeof useMediaPlayer>['setSound'];
};

/** The slider stands above the button while the pointer is on either. From the keyboard, the arrows do the same. */
function FileMediaPlayerVolume({ playerId, volume, muted, setSound }: VolumeProps) {
  const [isSliderShown, setIsSliderShown] = useState(false);
  const heardVolume = muted ? 0 : volume;
  const setVolume = (value: number) => setSound({ volume: clamp(value, 0, 1), muted: false });

  function handleKeyDown(event: KeyboardEvent) {
    const step = { ArrowUp: VOLUME_STEP, ArrowDown: -VOLUME_STEP }[event.key];
    if (!step) return;
    event.preventDefault();
    event.stopPropagation();
    setVolume(heardVolume + step);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only listens for the button and the slider in it
    <div
      className="FileMediaPlayerVolume"
      onPointerEnter={({ pointerType }) => setIsSliderShown(pointerType !== 'touch')}
      onPointerLeave={({ buttons }) => setIsSliderShown(buttons > 0)}
      onKeyDown={handleKeyDown}
    >
      <Control
        id={`volume-${playerId}`}
        className="FileMediaPlayerVolumeButton"
        label={muted ? 'Unmute' : 'Mute'}
        icon={getVolumeIconName(heardVolume)}
        onClick={() => setSound({ muted: !muted })}
      />
      {isSliderShown && (
        <FloatingPanel
          className="FileMediaSliderControl"
          selector={`#${CSS.escape(`volume-${playerId}`)}`}
          position="top"
          distance={0}
          showArrow={false}
          pollPosition
        >
          <div className="slider">
            <FileMediaScrubberBar label="Volume" value={heardVolume} onChange={setVolume} isVertical />
          </div>
        </FloatingPanel>
      )}
    </div>
  );
}

type FileMediaPlayerProps = {
  element: ImQVElement;
  elementId: string;
  playerId: string;
  playerType: MediaPlayerType;
  url: string | undefined;
  /** The address of the picture that a film shows until it runs, and a sound all the time. */
  picture?: string;
  /** Whether the element is more than a read-only copy, which never starts by itself. */
  isInteractive: boolean;
};

export function FileMediaPlayer(props: FileMediaPlayerProps) {
  const { element, elementId, playerId, playerType, url, picture, isInteractive } = props;
  const player = useMediaPlayer(playerId, isInteractive && Boolean(getContentField(element, 'mediaPlayerAutoplay')));
  const { playing, time, duration, mediaProps } = player;
  const isVideo = playerType === FileType.VIDEO;
  const poster = picture && toPictureUrl(picture);
  const media = { ...mediaProps, src: url, loop: Boolean(getContentField(element, 'mediaPlayerLoop')) };

  useKeepWhilePlaying(elementId, playing && !player.muted && player.volume > 0);

  /** The keys that follow are the film's, and afterwards the text's or the player's. Else they would act on the board. */
  function fillScreen() {
    const film = mediaProps.ref.current;
    if (!film) return;
    const text = document.querySelector<HTMLElement>('.Element [contenteditable]:focus');
    film.onfullscreenchange = () => {
      const next = text ?? film.parentElement?.querySelector('button');
      (document.fullscreenElement ? film : next)?.focus({ preventScroll: true });
    };
    void film.requestFullscreen();
  }

  if (player.hasError) {
    return (
      <div className="MediaPlayerFailure">
        This file cannot be played here
        <LinkButton onClickFn={player.retry}>Try again</LinkButton>
      </div>
    );
  }

  return (
    <div className="FileMediaPlayer">
      {isVideo ? (
        <video {...media} poster={poster} preload="metadata" playsInline onKeyDown={keepKeys} />
      ) : (
        <audio {...media} preload="metadata" />
      )}
      {!isVideo && poster && <img src={poster} alt="" draggable={false} />}
      <div className="controls" {...OWN_EVENTS}>
        <Control
          label={playing ? 'Pause' : 'Play'}
          icon={playing ? 'media-player-pause' : 'media-player-play'}
          onClick={player.togglePlay}
        />
        <FileMediaPlayerDuration {...{ time, duration }} />
        <FileMediaScrubberBar label="Position" value={duration && time / duration} onChange={player.seek} />
        <FileMediaPlayerVolume {...player} playerId={playerId} />
        {/* Full screen is not always to be had: some phones lack it, and a page that embeds this one may forbid it. */}
        {isVideo && document.fullscreenEnabled && (
          <Control label="Full screen" icon="media-player-fullscreen" onClick={fillScreen} />
        )}
      </div>
    </div>
  );
}
