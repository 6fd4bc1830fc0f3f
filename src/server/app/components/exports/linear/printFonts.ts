import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';

const TEXT_SHEETS = [
  'inter/400',
  'inter/400-italic',
  'inter/600',
  'inter/600-italic',
  'roboto-mono/400',
  'source-serif-4/600',
];
/** This sheet takes 6 MB. The font's other one has it in parts, and some emoji are made of several. */
const EMOJI_SHEET = 'noto-color-emoji/emoji-400';

const EMOJI = /\p{Emoji_Presentation}|\ufe0f/u;

const { resolve } = createRequire(import.meta.url);

async function readSheet(name: string) {
  const path = resolve(`@fontsource/${name}.css`);
  const sheet = await readFile(path, 'utf8');
  const rules = sheet.split('@font-face').slice(1);
  const inlined = rules.map(async (rule) => {
    const [, file = ''] = /url\((\S+?\.woff2)\)/.exec(rule) ?? [];
    const data = await readFile(join(dirname(path), file), 'base64');
    return `@font-face${rule.replace(/src:[^;]+/, `src: url(data:font/woff2;base64,${data})`)}`;
  });
  return (await Promise.all(inlined)).join('');
}

/** The fonts of the board as a style sheet that fetches nothing. Emoji come along only for a text that has some. */
export async function readPrintFonts(text: string) {
  const sheets = EMOJI.test(text) ? [...TEXT_SHEETS, EMOJI_SHEET] : TEXT_SHEETS;
  return (await Promise.all(sheets.map(readSheet))).join('');
}
