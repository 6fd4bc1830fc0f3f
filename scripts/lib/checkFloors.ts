import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { posix } from 'node:path';
import { FLOORS } from '../../src/client/floors.ts';

const CLIENT = 'src/client/';
const README = `${CLIENT}README.md`;
const LIST = /(?<=<!-- floors -->\n).*?(?=<!-- \/floors -->)/s;

/** These two floors know nothing from above them. On the others only views count, since slices listen to each other. */
const STRICT_FLOORS = ['base', 'kit'];

const IMPORT = /^(?:import|export)\s+(?!type\b)(?:([^'"`;]*?)\s+from\s+)?'([^']+)';|\bimport\('([^']+)'\)/gm;
const ONLY_TYPES = /^\{(\s*type [^,}]+,?)+\s*\}$/;
const isView = (file: string) => /\.(tsx|scss)$/.test(file);
const isStateModule = (file: string) => /(Reducer|Actions|Selector|Constants)\.ts$/.test(file);
/** Registers an element type, and names its tools. */
const isRegistration = (file: string) => /^element\/\w+\/index\.ts$/.test(file);

const rooms = FLOORS.flatMap((floor, level) => floor.rooms.map((room) => ({ room, level }))).sort(
  (a, b) => b.room.length - a.room.length,
);
const getLevel = (file: string) =>
  rooms.find(({ room }) => file.startsWith(room) && /^([/.]|$)/.test(file.slice(room.length)))?.level;

function getAdvice(file: string, target: string) {
  const [level, targetLevel] = [getLevel(file), getLevel(target)];
  if (level === undefined || targetLevel === undefined || isRegistration(file)) return undefined;
  if (isStateModule(file) && isView(target)) {
    return 'is a view, which this module must load without: move what it needs into a file of its own.';
  }
  const { name } = FLOORS[level];
  if (targetLevel <= level || !(STRICT_FLOORS.includes(name) || isView(target))) return undefined;
  return `stands above, on the floor "${FLOORS[targetLevel].name}" (this is "${name}"): take it as a property, or move one of the two files.`;
}

function* findBreaches(path: string) {
  const file = path.slice(CLIENT.length);
  for (const [, names = '', from, lazy] of readFileSync(path, 'utf8').matchAll(IMPORT)) {
    const source = from ?? lazy;
    if (!/^(\.|#client\/)/.test(source) || ONLY_TYPES.test(names)) continue;
    const target = source.replace(/^#client\//, '');
    const targetFile = target === source ? posix.join(posix.dirname(file), source) : target;
    const advice = getAdvice(file, targetFile);
    if (advice) yield `${path}: ${CLIENT}${targetFile} ${advice}`;
  }
}

/** As the formatter leaves it, with lines of 120 characters at most. */
const getList = () =>
  FLOORS.map(({ name, holds, rooms }) => {
    const text = `**${name}** (${holds}): ${rooms.map((room) => `\`${room}\``).join(', ')}`;
    return `- ${text.replace(/(.{1,118})(?: |$)/g, '  $1\n').trimStart()}`;
  }).join('');

/** Names each import of the window that goes up a floor, and a README that shows other floors. */
export function checkFloors({ write }: { write: boolean }) {
  const paths = globSync(`${CLIENT}**/*.{ts,tsx}`, { exclude: ['**/*.test.*', '**/*.gallery.tsx'] });
  const breaches = paths.map((path) => path.replaceAll('\\', '/')).flatMap((path) => [...findBreaches(path)]);

  const readme = readFileSync(README, 'utf8');
  const shown = readme.replace(LIST, `\n${getList()}\n`);
  if (readme === shown) return breaches;
  if (write) writeFileSync(README, shown);
  else breaches.push(`${README} shows other floors than floors.ts: run npm run check -- --write`);
  return breaches;
}
