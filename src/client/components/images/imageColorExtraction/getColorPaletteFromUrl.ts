/*
 * Turns a picture's address into hex colours by loading it, sampling its pixels and grouping the
 * samples.
 */
import { colord } from 'colord';
import { logger } from '#client/logger/logger.ts';
import { getImagePixels } from '#client/utils/services/image/imageCanvas.ts';
import { loadImageFromDataUrl } from '#client/utils/services/image/loadImage.ts';
import { toPictureUrl } from '#client/utils/storageUrls.ts';
import { createImagePixelArray, createPalette } from './createImageHistogramPalette.ts';

/**
 * Of an 800 by 400 picture's 320,000 pixels, 16,000 are looked at.
 */
const SAMPLE_STEP = 20;

/** Answers null when the picture cannot be read, and an empty list when it has no colours. */
export async function getColorPaletteFromUrl(url: string): Promise<string[] | null> {
  try {
    // Without the anonymous mode, a picture from another origin would taint the canvas, and its
    // pixels could not be read.
    const { data, width, height } = getImagePixels(await loadImageFromDataUrl(toPictureUrl(url), 'anonymous'));
    const palette = createPalette(createImagePixelArray(data, width * height, SAMPLE_STEP));
    return palette.map(([r, g, b]) => colord({ r, g, b }).toHex());
  } catch (error) {
    logger.warn('Could not read the colours of an image', error);
    return null;
  }
}
