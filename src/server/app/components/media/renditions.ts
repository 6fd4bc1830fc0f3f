import sharp from 'sharp';
import type { ElementImage } from '#common/elements/elementModel.ts';
import { IMAGE_WIDTH_THUMB } from '#common/images/imageConstants.ts';
import { IMAGE_TYPE_CONFIGS, type ImageSizePreset, type ImageType } from '#common/media/mediaConstants.ts';
import { badRequest } from '../../http/refusals.ts';
import type { FileStorage } from '../storage/fileStorage.ts';

/** A small file can unpack to a picture that fills the memory. All frames of an animation count. */
const MAX_PIXELS = 250e6;

const CONTENT_TYPES: Partial<Record<string, string>> = { svg: 'image/svg+xml', heif: 'image/avif' };

const open = (data: Buffer, animated = false) =>
  sharp(data, { animated, autoOrient: true, failOn: 'error', limitInputPixels: MAX_PIXELS });

/** Judges by the content, whatever type was declared. */
export async function inspectImage(data: Buffer) {
  try {
    const { format, autoOrient: size, hasAlpha, pages = 1 } = await open(data).metadata();
    const isAnimated = pages > 1 && (format === 'gif' || format === 'webp');
    return { ...size, format, hasAlpha, isAnimated, contentType: CONTENT_TYPES[format] ?? `image/${format}` };
  } catch {
    throw badRequest('This is no picture that can be read.');
  }
}

type ImageFacts = Awaited<ReturnType<typeof inspectImage>>;

/** The picture's mean colour as a data address. It is shown while the picture loads. */
export async function createThumb(data: Buffer) {
  const thumb = await open(data).resize(IMAGE_WIDTH_THUMB, IMAGE_WIDTH_THUMB).png().toBuffer();
  return `data:image/png;base64,${thumb.toString('base64')}`;
}

function resize(data: Buffer, facts: ImageFacts, { width, height, quality, enlargeIfRequired }: ImageSizePreset) {
  const withoutEnlargement = !enlargeIfRequired && facts.format !== 'svg';
  return open(data, facts.isAnimated).resize({ width, height, withoutEnlargement }).webp({ quality }).toBuffer();
}

type RenditionOrder = {
  imageType: ImageType;
  filesOrigin: string;
  /** The address at which the picture is stored already. */
  original?: string;
};

/** Stores the copies that a kind of picture has, and answers its record. */
export async function createImageRecord(storage: FileStorage, data: Buffer, order: RenditionOrder) {
  const { imageType, filesOrigin, original } = order;
  const facts = await inspectImage(data);
  const { width, height, format, contentType } = facts;
  const transparent = facts.hasAlpha && !(await open(data).stats()).isOpaque;
  const image: ElementImage & { small?: string } = { width, height, transparent, thumb: await createThumb(data) };

  for (const preset of IMAGE_TYPE_CONFIGS[imageType].sizes) {
    const { name } = preset;
    if (preset.original) {
      image.original = original ?? (await storage.add(data, { filesOrigin, name: `${name}.${format}`, contentType }));
    } else {
      const copy = await resize(data, facts, preset);
      image[name] = await storage.add(copy, { filesOrigin, name: `${name}.webp`, contentType: 'image/webp' });
    }
  }
  return image;
}
