import { clamp, round } from 'es-toolkit';

type SnapArgs = { val: number; min: number; max: number; gridSize: number; isRelative?: boolean; buffer?: number };

/** One axis of a point inside an element, as attached positions are stored. It snaps to both edges and the middle. */
export function getSnapCoordinate({ val, min, max, gridSize, isRelative = false, buffer = gridSize / 2 }: SnapArgs) {
  if (val < min + buffer) return '0%';
  if (val > max - buffer) return '100%';
  if (Math.abs(val - (min + max) / 2) < buffer / 2) return '50%';
  return isRelative ? `${round(((val - min) / (max - min)) * 100, 2)}%` : `${round((val - min) / gridSize, 2)}rem`;
}

/** Reads the text of a coordinate back; `scale` is the length of one rem. */
export function getSnapValue(text: string | number | null | undefined, min: number, max: number, scale = 1) {
  if (typeof text !== 'string') return null;
  const amount = Number.parseFloat(text);
  if (!Number.isFinite(amount)) return null;
  if (text.endsWith('%')) return min + (amount / 100) * (max - min);
  return text.endsWith('rem') ? clamp(min + amount * scale, min, max) : null;
}
