import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { posix } from 'node:path';

const CLIMBING = /(?<=\b(?:from |import |import\(|mock\(|importActual\()')(?:\.\.\/){3,}[^']+(?=')/g;

/** Names each import that climbs more than two folders, or has it begin at the top, as in `#client/store/storeTypes.ts`. */
export function checkImports({ write }: { write: boolean }) {
  return globSync('src/**/*.{ts,tsx}').flatMap((name) => {
    const path = name.replaceAll('\\', '/');
    const breaches: string[] = [];
    const source = readFileSync(path, 'utf8');
    const direct = source.replace(CLIMBING, (target) => {
      const short = posix.join(posix.dirname(path), target).replace(/^src\//, '#');
      if (!short.startsWith('#')) return target;
      breaches.push(`${path}: write '${short}' for '${target}', or run npm run check -- --write`);
      return short;
    });
    if (!write) return breaches;
    if (direct !== source) writeFileSync(path, direct);
    return [];
  });
}
