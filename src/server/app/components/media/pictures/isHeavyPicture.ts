import { createReadStream } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { buffer } from 'node:stream/consumers';
import sharp from 'sharp';

/** A small file can unpack to a picture that fills the memory. */
export const MAX_PIXELS = 250e6;

/** In pixels, as on a screen: what takes long may be left out of a smaller drawing. */
const DRAWN_SIZE = { width: 1600, height: 1600, fit: 'inside' } as const;

/** In dots an inch. At the first, a drawing's units are its pixels. The widest can only be opened at the other. */
const DENSITIES = [72, 1];

/**
 * The library soon gives up what repeats itself without end, what has no size, and what is no XML. Browsers show none of it,
 * but may stand still over it first.
 */
const IS_HOPELESS = /referenced elements|bad dimensions|zero-sized|pixel limit|XML parse error/i;

/** In bytes. The library reads no more of a text that names entities, which could unpack without end. */
const MAX_LENGTH_WITH_ENTITIES = 10e6;

function readText(data: Buffer) {
  const [first, second] = data;
  const isBigEndian = first === 0xfe || first === 0;
  const isLittleEndian = first === 0xff || second === 0;
  return new TextDecoder((isBigEndian && 'utf-16be') || (isLittleEndian && 'utf-16le') || 'utf-8').decode(data);
}

/** What holds no elements, or one tag with its name and attributes. */
const MARKUP =
  /<!--.*?(?:-->|$)|<!\[CDATA\[.*?(?:\]\]>|$)|<\?.*?(?:\?>|$)|(<\/?)([^\s"'<>/!?]+)(?=[\s/>])((?:"[^"<]*"|'[^'<]*'|[^"'<>])*?)(\/?>)/gs;
const ATTRIBUTE = /\s([^\s=]+)\s*=\s*(?:"[^"]*"|'[^']*')/g;
const IS_REFERENCE = /^(?:id|xmlns:.+|(?:.+:)?href)$/;
const SVG = 'svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"';

/** The drawing with empty groups in place of all but what repeats them. */
const toGroups = (text: string) =>
  text.replace(MARKUP, (_markup, begin?: string, name = '', attributes = '', end = '') => {
    if (!begin) return '';
    const [kept = 'g'] = name.match(/(?<![^:])(?:svg|use)$/) ?? [];
    const references = attributes.replace(ATTRIBUTE, (each: string, key: string) =>
      IS_REFERENCE.test(key) ? each : '',
    );
    return begin + (kept === 'svg' && begin === '<' ? SVG : kept) + references + end;
  });

/** Browsers repeat also what they never show. The library passes over that, and counts only what it draws. */
async function repeatsWithoutEnd(text: string) {
  if (!/<(?:[^\s<>]+:)?use[\s/>]/.test(text)) return false;
  const drawn = sharp(Buffer.from(`<!--<svg-->${toGroups(text)}`))
    .raw()
    .toBuffer();
  return drawn.then(
    () => false,
    (failure) => String(failure).includes('referenced elements'),
  );
}

async function isHeavyDrawing(text: string) {
  // The library knows a drawing by "<svg" in plain text. Browsers know other prefixes and encodings as well.
  const drawing = Buffer.from(`<!--<svg-->${text.replace(/^\s*<\?xml[^>]*>/, '')}`);
  const hasEntities = text.includes('<!ENTITY');
  let failure = '';
  for (const density of DENSITIES) {
    const opened = sharp(drawing, { density, limitInputPixels: false, unlimited: !hasEntities });
    const drawn = opened.resize(DRAWN_SIZE).raw().toBuffer();
    failure = await drawn.then(() => '', String);
    if (!failure.includes('pixel limit')) break;
  }
  if (IS_HOPELESS.test(failure)) return !(hasEntities && drawing.length > MAX_LENGTH_WITH_ENTITIES);
  return repeatsWithoutEnd(text);
}

/** The sizes by which browsers go where the library does not: it reads no BMP, and of a GIF only what its frames fill. */
async function readClaimedSize(source: Buffer | string) {
  const header = typeof source === 'string' ? await buffer(createReadStream(source, { end: 25 })) : source;
  const type = header.toString('latin1', 0, 3);
  if (header.length < 26 || !/^(BM|GIF)/.test(type)) return undefined;
  if (type === 'GIF') return { width: header.readUInt16LE(6), height: header.readUInt16LE(8) };
  const isOld = header.readUInt32LE(14) === 12;
  return isOld
    ? { width: header.readUInt16LE(18), height: header.readUInt16LE(20) }
    : { width: header.readInt32LE(18), height: header.readInt32LE(22) };
}

const isLarge = (size?: { width: number; height: number }) => !!size && Math.abs(size.width * size.height) > MAX_PIXELS;

export const claimsToBeLarge = async (source: Buffer | string) => isLarge(await readClaimedSize(source));

/** Whether a window would stand still before the picture. A drawing that is ended for its time is heavy as well. */
export async function isHeavyPicture(path: string, isDrawing: boolean) {
  const text = isDrawing ? readText(await readFile(path)) : '';
  if (/<([^\s<>]+:)?svg[\s/>]/.test(text)) return isHeavyDrawing(text);
  if (await claimsToBeLarge(path)) return true;
  const facts = sharp(path, { limitInputPixels: false }).metadata();
  return facts.then(isLarge, () => false);
}
