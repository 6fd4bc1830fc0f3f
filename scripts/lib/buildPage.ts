import { execFileSync } from 'node:child_process';
import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';

const SOURCE_FOLDERS = ['src/client', 'src/common', 'src/server/app/components/elements', 'scripts'];
const SOURCE_FILES = ['vite.config.ts', 'package-lock.json'];

const modifiedAt = (file: string) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0;
const listFolder = (folder: string) => [
  folder,
  ...readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)),
];

export function buildPageIfChanged(pageDir: string) {
  const builtAt = modifiedAt(join(pageDir, 'index.html'));
  const sources = [...SOURCE_FILES, ...SOURCE_FOLDERS.flatMap(listFolder)];
  if (sources.every((file) => modifiedAt(file) < builtAt)) return;
  console.log('Building the page…');
  // In a process of its own, which gives its memory back: this one may go on as the service.
  execFileSync(process.execPath, ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn'], {
    stdio: 'inherit',
  });
}
