import { noop } from 'es-toolkit';
import { type SyntheticEvent, useEffect, useRef, useState } from 'react';

/** A player starts with the sound that the user has last chosen in any. */
let lastSound = { volume: 1, muted: false };

const AT_REST = { playing: false, time: 0, duration: 0, hasError: false };

function readState({ paused, currentTime: time, duration, volume, muted, error }: HTMLMediaElement) {
  // A recording may not know its length until it has been played through.
  const knownDuration = Number.isFinite(duration) ? duration : time;
  return { playing: !paused, time, duration: knownDuration, volume, muted, hasError: Boolean(error) };
}

/** The media element holds the state; this mirrors it for the controls. It changes too often for the store. */
export function useMediaPlayer(autoplay: boolean) {
  const ref = useRef<HTMLVideoElement>(null);
  const [state, setState] = useState({ ...AT_REST, ...lastSound });

  // A cached file may have loaded before the view was mounted, with nobody to hear of it.
  useEffect(() => {
    if (ref.current && !state.hasError) setState(readState(Object.assign(ref.current, lastSound)));
  }, [state.hasError]);

  // Not by the attribute, which the copy that follows a drag would have too. Unasked, browsers only play silently.
  useEffect(() => {
    const media = ref.current;
    if (!autoplay || !media) return;
    media.play().catch(({ name }: Error) => {
      if (name === 'NotAllowedError') Object.assign(media, { muted: true }).play().catch(noop);
    });
  }, [autoplay]);

  const mirror = ({ currentTarget }: SyntheticEvent<HTMLMediaElement>) => setState(readState(currentTarget));

  return {
    ...state,
    mediaProps: {
      ref,
      onPlay: mirror,
      onPause: mirror,
      onSeeking: mirror,
      onTimeUpdate: mirror,
      onDurationChange: mirror,
      onVolumeChange: mirror,
      onError: mirror,
    },
    // A failure to play arrives as an event too.
    togglePlay: () => (ref.current?.paused ? void ref.current.play().catch(noop) : ref.current?.pause()),
    retry: () => setState({ ...state, ...AT_REST }),
    seek(progress: number) {
      if (ref.current) ref.current.currentTime = progress * state.duration;
    },
    setSound(sound: Partial<typeof lastSound>) {
      lastSound = { volume: state.volume, muted: state.muted, ...sound };
      if (ref.current) Object.assign(ref.current, lastSound);
    },
  };
}
