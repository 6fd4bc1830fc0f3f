import type { ComponentProps } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { FileType } from '#common/files/fileKinds.ts';
import type { MediaPlayerType } from '#common/files/fileTypeUtils.ts';
import { useKeepWhilePlaying } from '../../canvas/layout/playingElements.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import { FileMediaScrubberBar } from './FileMediaScrubberBar.tsx';
import { formatDuration } from './formatDuration.ts';
import { useMediaPlayer } from './useMediaPlayer.ts';
import './FileMediaPlayer.scss';

/** The controls neither select, open nor drag the element. */
const OWN_EVENTS = {
  'data-no-drag': true,
  onMouseDown: markEventAsHandled,
  onClick: stopEventPropagation,
  onDoubleClick: stopEventPropagation,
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

type VolumeProps = {
  playerId: string;
  volume: number;
  muted: boolean;
  setSound: ReturnType<typeof useMediaPlayer>['setSound'];
};

function FileMediaPlayerVolume({ playerId, volume, muted, setSound }: VolumeProps) {
  const heardVolume = muted ? 0 : volume;
  return (
    <div className="FileMediaPlayerVolume">
      <Control
        id={`volume-${playerId}`}
        className="FileMediaPlayerVolumeButton"
        label={muted ? 'Unmute' : 'Mute'}
        icon={getVolumeIconName(heardVolume)}
        onClick={() => setSound({ muted: !muted })}
      />
      <FileMediaScrubberBar
        label="Volume"
        value={heardVolume}
        onChange={(value) => setSound({ volume: value, muted: false })}
      />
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
  /** A read-only copy of the element never starts by itself. */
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
        <video {...media} poster={poster} preload="metadata" playsInline />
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
        {/* Some phones lack it, and a page that embeds this one may forbid it. */}
        {isVideo && document.fullscreenEnabled && (
          <Control
            label="Full screen"
            icon="media-player-fullscreen"
            onClick={() => void mediaProps.ref.current?.requestFullscreen()}
          />
        )}
      </div>
    </div>
  );
}
