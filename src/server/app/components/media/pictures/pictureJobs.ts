import sharp from 'sharp';
import { IMAGE_WIDTH_THUMB } from '#common/images/imageConstants.ts';
import type { ImageSizeName, ImageSizePreset } from '#common/media/mediaConstants.ts';
import { claimsToBeLarge, isHeavyPicture, MAX_PIXELS } from './isHeavyPicture.ts';

/** A drawing needs no more to be sharp on any screen, and each of its filters works on all of them. */
const MAX_DRAWING_PIXELS = 16e6;
const MAX_ICON_PIXELS = 4e6;
const ICON_SIZE = 32;

/** The density at which a drawing's units are its pixels. */
const PIXELS_PER_INCH = 72;

const CONTENT_TYPES: Partial<Record<string, string>> = { svg: 'image/svg+xml', heif: 'image/avif' };

/** The data of a picture, or where it lies: what is stored need not go through memory. */
export type PictureSource = Buffer | string;

type OpenOptions = { animated?: boolean; density?: number };

const open = (data: PictureSource, options: OpenOptions = {}) =>
  sharp(data, { ...options, autoOrient: true, failOn: 'error', limitInputPixels: MAX_PIXELS });

/** Judges by the content, whatever type was declared. */
async function inspectPicture(data: PictureSource) {
  if (await claimsToBeLarge(data)) throw new Error('The picture is too large.');
  const { format, autoOrient: size, hasAlpha, pages = 1 } = await open(data).metadata();
  const isAnimated = pages > 1 && (format === 'gif' || format === 'webp');
  return { ...size, format, hasAlpha, isAnimated, contentType: CONTENT_TYPES[format] ?? `image/${format}` };
}

type PictureFacts = Awaited<ReturnType<typeof inspectPicture>>;

const getDrawingDensity = ({ width, height }: PictureFacts, density = PIXELS_PER_INCH) =>
  Math.max(1, Math.min(density, PIXELS_PER_INCH * Math.sqrt(MAX_DRAWING_PIXELS / (width * height))));

/** The picture's mean colour as a data address. It is shown while the picture loads. */
async function createThumb(data: PictureSource, options?: OpenOptions) {
  const thumb = await open(data, options).resize(IMAGE_WIDTH_THUMB, IMAGE_WIDTH_THUMB).png().toBuffer();
  return `data:image/png;base64,${thumb.toString('base64')}`;
}

async function createCopies(data: PictureSource, presets: readonly ImageSizePreset[]) {
  const facts = await inspectPicture(data);
  const isDrawing = facts.format === 'svg';
  const options = isDrawing ? { density: getDrawingDensity(facts) } : {};
  const transparent = facts.hasAlpha && !(await open(data, options).stats()).isOpaque;
  const thumb = await createThumb(data, options);

  const copies: { name: ImageSizeName; copy: Buffer }[] = [];
  for (const { name, width, height, quality, enlargeIfRequired } of presets) {
    const picture = open(data, { ...options, animated: facts.isAnimated });
    const withoutEnlargement = !enlargeIfRequired && !isDrawing;
    const copy = await picture.resize({ width, height, withoutEnlargement }).webp({ quality }).toBuffer();
    copies.push({ name, copy });
  }
  return { ...facts, transparent, thumb, copies };
}

const createIcon = (data: PictureSource) =>
  sharp(data, { limitInputPixels: MAX_ICON_PIXELS }).resize(ICON_SIZE, ICON_SIZE).png().toBuffer();

/** `drawing` is SVG that is laid over the whole picture. */
type PrintOptions = { background: string; maxWidth?: number; density?: number; drawing?: string };

const toLayer = (svg: string, { width, height }: Record<'width' | 'height', number>) => ({
  input: Buffer.from(svg.replace('<svg', `<svg width="${width}" height="${height}"`)),
});

async function createPrint(data: PictureSource, { background, maxWidth, density, drawing }: PrintOptions) {
  const facts = await inspectPicture(data);
  const options = facts.format === 'svg' ? { density: getDrawingDensity(facts, density) } : {};
  const fullWidth = (facts.width * (options.density ?? PIXELS_PER_INCH)) / PIXELS_PER_INCH;
  const width = Math.round(Math.min(fullWidth, maxWidth ?? fullWidth));
  const size = { width, height: Math.max(1, Math.round((width * facts.height) / facts.width)) };
  const print = await open(data, options)
    .resize({ ...size, fit: 'fill' })
    .flatten({ background })
    .composite(drawing ? [toLayer(drawing, size)] : [])
    .jpeg({ quality: 88 })
    .toBuffer();
  return { data: print, ...size };
}

/** Everything that opens pictures from outside. It runs in a process of its own. */
export const PICTURE_JOBS = { inspectPicture, isHeavyPicture, createThumb, createCopies, createIcon, createPrint };

export type PictureJobs = typeof PICTURE_JOBS;
