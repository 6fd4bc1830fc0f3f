import { groupBy, meanBy } from 'es-toolkit';

type Pixel = readonly [red: number, green: number, blue: number];

const MAX_COLORS = 10;
const DIMENSION_MAX = 256;
const BUCKETS_PER_CHANNEL = 5;
const MIN_ALPHA = 125;

/** Takes every `step`th pixel, unless it is mostly transparent. */
export function createImagePixelArray(bytes: ArrayLike<number>, pixelCount: number, step: number) {
  const pixels: Pixel[] = [];
  for (let offset = 0; offset < pixelCount * 4; offset += step * 4) {
    const channel = (index: number) => bytes[offset + index] ?? 255;
    if (channel(3) >= MIN_ALPHA) pixels.push([channel(0), channel(1), channel(2)]);
  }
  return pixels;
}

const getKeyForPixel = (pixel: Pixel) =>
  pixel.map((value) => Math.floor((value * BUCKETS_PER_CHANNEL) / DIMENSION_MAX)).join(':');

function averagePixelArray(pixels: Pixel[]): Pixel {
  const average = (channel: 0 | 1 | 2) => Math.round(meanBy(pixels, (pixel) => pixel[channel]));
  return [average(0), average(1), average(2)];
}

/** The most frequent colours come first; of two equally frequent ones, the one that was met later. */
export const createPalette = (pixels: Pixel[]) =>
  Object.values(groupBy(pixels, getKeyForPixel))
    .sort((a, b) => a.length - b.length)
    .reverse()
    .slice(0, MAX_COLORS)
    .map(averagePixelArray);
