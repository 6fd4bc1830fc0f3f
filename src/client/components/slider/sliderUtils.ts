import { clamp } from 'es-toolkit';

/** The checkpoint lies at the middle of the rail, whatever its value. */
export type SliderRange = { min: number; max: number; checkpoint?: number };

const MIDDLE = 0.5;
const SNAP_REACH = 0.125;

const mix = (from: number, to: number, share: number) => from + (to - from) * share;
const getShare = (from: number, to: number, value: number) => (from === to ? 0 : (value - from) / (to - from));

export function getSliderValueFromRailPosition(position: number, { min, max, checkpoint }: SliderRange) {
  const share = clamp(position, 0, 1);
  if (!checkpoint) return mix(min, max, share);
  return share <= MIDDLE ? mix(min, checkpoint, share * 2) : mix(checkpoint, max, share * 2 - 1);
}

export function getSliderRailPositionFromValue(value: number, { min, max, checkpoint }: SliderRange) {
  const held = clamp(value, min, max);
  if (!checkpoint) return getShare(min, max, held);
  return held <= checkpoint ? getShare(min, checkpoint, held) / 2 : MIDDLE + getShare(checkpoint, max, held) / 2;
}

export const getRailPositionFromXPos = (clientX: number, { x, width }: { x: number; width: number }) =>
  clamp(getShare(x, x + width, clientX), 0, 1);

/** A click beyond the checkpoint first stops on it. */
export function getValueAfterRailClick(position: number, value: number, range: SliderRange) {
  const { checkpoint } = range;
  if (checkpoint && (value - checkpoint) * (position - MIDDLE) < 0) return checkpoint;
  return getSliderValueFromRailPosition(position, range);
}

const isInSnapZone = (position: number) => Math.abs(position - MIDDLE) <= SNAP_REACH;

/** A drag that starts near the checkpoint snaps only on its way towards it, so that it can leave. */
export function shouldSnapToCheckpoint(start: number, previous: number, position: number, { checkpoint }: SliderRange) {
  if (!checkpoint || !isInSnapZone(position)) return false;
  return !isInSnapZone(start) || (position - previous) * (MIDDLE - position) > 0;
}
