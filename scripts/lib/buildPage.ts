import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const SOURCE_FOLDERS = ['src/client', 'src/common', 'src/server/app/components/elements', 'scripts'];
const SOURCE_FILES = ['vite.config.ts', 'package-lock.json'];

const modifiedAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
const listFolder = (folder: string) => [
  folder,
  ...readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)),
];

export async function buildPageIfChanged(pageDir: string) {
  const builtAt = modifiedAt(join(pageDir, 'index.html'));
  const sources = [...SOURCE_FILES, ...SOURCE_FOLDERS.flatMap(listFolder)];
  if (sources.every((file) => modifiedAt(file) < builtAt)) return;
  console.log('Building the page…');
  const { build } = await import('vite');
  await build({ logLevel: 'warn' });
}
