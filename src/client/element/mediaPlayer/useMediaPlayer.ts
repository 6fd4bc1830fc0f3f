import { noop } from 'es-toolkit';
import { type SyntheticEvent, useEffect, useRef, useState } from 'react';
import { claimSound } from './soundClaim.ts';

/** A time in seconds beyond the end of every file. */
const END_OF_TIME = 1e9;

/** Positions in seconds, by player: one that is scrolled out of view leaves the page, and goes on from there later. */
const positions = new Map<string, number>();

type Sound = Pick<HTMLMediaElement, 'volume' | 'muted'>;

/** By player, as the positions. */
const sounds = new Map<string, Sound>();
let lastVolume = 1;

/** A new player isn't muted, and is as loud as the user has last made any. */
function getSound(playerId: string) {
  const sound = sounds.get(playerId) ?? { volume: lastVolume || 1, muted: false };
  sounds.set(playerId, sound);
  return sound;
}

/** Forgets the position: the next player with that id begins anew. */
export const forgetMediaPosition = (playerId: string) => void positions.delete(playerId);

const AT_REST = { playing: false, time: 0, duration: 0, hasError: false };

function readState({ paused, currentTime: time, duration, volume, muted, error }: HTMLMediaElement) {
  // A recording may not know its length until it has been played through.
  const knownDuration = Number.isFinite(duration) ? duration : time;
  return { playing: !paused, time, duration: knownDuration, volume, muted, hasError: Boolean(error) };
}

/** Mirrors the state of the media element for the controls. It changes too often for the store. */
export function useMediaPlayer(playerId: string, autoplay: boolean) {
  const ref = useRef<HTMLVideoElement>(null);
  const isMeasuring = useRef(false);
  const [state, setState] = useState({ ...AT_REST, ...getSound(playerId) });

  // A cached file may have loaded before the view was mounted, with nobody to hear of it.
  useEffect(() => {
    if (ref.current && !state.hasError) setState(readState(Object.assign(ref.current, getSound(playerId))));
  }, [playerId, state.hasError]);

  // The autoplay attribute is not used: the copy that follows a drag would have it too. Unasked, media only play muted.
  useEffect(() => {
    const media = ref.current;
    if (!autoplay || !media) return;
    media.play().catch(({ name }: Error) => {
      if (name === 'NotAllowedError') Object.assign(media, { muted: true }).play().catch(noop);
    });
  }, [autoplay]);

  function mirror({ currentTarget }: SyntheticEvent<HTMLMediaElement>) {
    if (isMeasuring.current) return;
    positions.set(playerId, currentTarget.currentTime);
    setState(readState(currentTarget));
  }

  function mirrorDuration(event: SyntheticEvent<HTMLMediaElement>) {
    const media = event.currentTarget;
    const position = positions.get(playerId);
    // A recording tells its length only once its end has been looked at.
    if (media.duration === Infinity && media.paused && !autoplay) {
      isMeasuring.current = true;
      media.currentTime = END_OF_TIME;
    } else if (position && media.currentTime === 0) {
      media.currentTime = position;
    }
    mirror(event);
  }

  function mirrorPosition(event: SyntheticEvent<HTMLMediaElement>) {
    if (isMeasuring.current) event.currentTarget.currentTime = positions.get(playerId) ?? 0;
    isMeasuring.current = false;
    mirror(event);
  }

  function mirrorSound(event: SyntheticEvent<HTMLMediaElement>) {
    const media = event.currentTarget;
    const { volume, muted } = media;
    sounds.set(playerId, { volume, muted });
    // Says nothing of the time: a new player gets its sound before it goes back to where it was.
    setState((before) => ({ ...before, volume, muted, playing: !media.paused }));
    if (media.paused || media.muted || media.volume === 0) return;
    // Media that play by themselves go on without their sound.
    claimSound(media, () => (autoplay ? Object.assign(media, { muted: true }) : media.pause()));
  }

  return {
    ...state,
    mediaProps: {
      ref,
      onPlay: mirrorSound,
      onPause: mirror,
      onSeeking: mirror,
      onSeeked: mirrorPosition,
      onTimeUpdate: mirror,
      onDurationChange: mirrorDuration,
      onVolumeChange: mirrorSound,
      onError: mirror,
    },
    // A failure to play arrives as an event too.
    togglePlay: () => (ref.current?.paused ? void ref.current.play().catch(noop) : ref.current?.pause()),
    retry: () => setState({ ...state, ...AT_REST }),
    seek(progress: number) {
      // A slider that still showed the old time until the media answer would take a step by key back.
      if (ref.current) setState(readState(Object.assign(ref.current, { currentTime: progress * state.duration })));
    },
    setSound(sound: Partial<Sound>) {
      if (ref.current) Object.assign(ref.current, sound);
      lastVolume = sound.volume ?? lastVolume;
    },
  };
}
