import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { inflateSync } from 'node:zlib';
import { once, range } from 'es-toolkit';
import { create } from 'fontkit';
import sharp from 'sharp';
import { getEmojiText } from '#common/reactions/emoji.ts';

const FONT = '@fontsource/noto-color-emoji/files/noto-color-emoji-emoji-400-normal.woff';

/** A font file lists its tables behind a head of 44 bytes, and holds each of them on its own. */
function readFontTable(font: Buffer, tag: string) {
  const entry = range(font.readUInt16BE(12))
    .map((index) => font.subarray(44 + 20 * index))
    .find((candidate) => candidate.toString('latin1', 0, 4) === tag);
  if (!entry) throw new Error(`The emoji font has no table ${tag}`);
  const [offset, storedLength, length] = [4, 8, 12].map((position) => entry.readUInt32BE(position));
  const stored = font.subarray(offset, offset + storedLength);
  return storedLength < length ? inflateSync(stored) : stored;
}

/** Where each named part begins. */
const indexParts = (markup: string) =>
  new Map(Array.from(markup.matchAll(/<\w+(?: [^<>]*?)? id="([^"]+)"/g), ({ index, 1: id }) => [id, index] as const));

/** Each document draws a range of glyphs, which share their shapes and gradients. */
function readDocuments(table: Buffer) {
  const list = table.readUInt32BE(2);
  return range(table.readUInt16BE(list)).map((index) => {
    const entry = list + 2 + 12 * index;
    const start = list + table.readUInt32BE(entry + 4);
    const [first, last] = [table.readUInt16BE(entry), table.readUInt16BE(entry + 2)];
    const getContent = once(() => {
      const markup = table.toString('latin1', start, start + table.readUInt32BE(entry + 8));
      return { markup, parts: indexParts(markup) };
    });
    return { first, last, getContent };
  });
}

function readPart(markup: string, start = markup.length) {
  const head = markup.slice(start, markup.indexOf('>', start) + 1);
  if (head.endsWith('/>')) return head;
  const end = `</${/\w+/.exec(head)}>`;
  return markup.slice(start, markup.indexOf(end, start) + end.length);
}

/** The parts that the markup refers to, and those that they refer to. */
function collectParts(markup: string, glyph: string, parts: Map<string, number>, found = new Map<string, string>()) {
  for (const [, id] of glyph.matchAll(/(?:url\(|href=")#([^")]+)/g)) {
    if (found.has(id)) continue;
    const part = readPart(markup, parts.get(id));
    found.set(id, part);
    collectParts(markup, part, parts, found);
  }
  return found;
}

async function readEmojiFont() {
  const file = await readFile(createRequire(import.meta.url).resolve(FONT));
  const font = create(file);
  if (!('layout' in font)) throw new Error('The emoji font is a collection');
  const documents = readDocuments(readFontTable(file, 'SVG '));

  /** Answers nothing for what the font would draw as several characters, or not at all. */
  return function drawEmoji(text: string) {
    const [glyph, ...others] = font.layout(text).glyphs;
    const content = documents.find(({ first, last }) => first <= glyph?.id && glyph.id <= last)?.getContent();
    if (!content || others.length > 0) return undefined;

    const { markup, parts } = content;
    const start = parts.get(`glyph${glyph.id}`);
    if (start === undefined) return undefined;
    const ends = ['<g id="glyph', '</svg>'].map((end) => markup.indexOf(end, start + 1)).filter((end) => end > 0);
    const drawing = markup.slice(start, Math.min(...ends));
    const definitions = [...collectParts(markup, drawing, parts).values()].join('');
    const box = [0, -font.ascent, glyph.advanceWidth, font.ascent - font.descent].join(' ');
    return `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="${box}"><defs>${definitions}</defs>${drawing}</svg>`;
  };
}

let emojiFont: ReturnType<typeof readEmojiFont> | undefined;

/** A square PNG, or nothing for what is no emoji. */
export async function createEmojiPicture(code: string, size: number) {
  emojiFont ??= readEmojiFont();
  const svg = (await emojiFont)(getEmojiText(code));
  const background = { r: 0, g: 0, b: 0, alpha: 0 };
  return svg && sharp(Buffer.from(svg)).resize(size, size, { fit: 'contain', background }).png().toBuffer();
}
