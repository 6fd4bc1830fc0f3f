// The first step of every command. It has no dependencies and runs on any Node.js from 20 on: it installs what is
// missing, then hands over to scripts/<command>.ts on the Node.js that the project brings.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const isWindows = process.platform === 'win32';
const projectNode = join(root, 'node_modules/node/bin', isWindows ? 'node.exe' : 'node');

const modifiedAt = (file) => statSync(join(root, file), { throwIfNoEntry: false })?.mtimeMs ?? 0;
const isInstalled = () =>
  existsSync(projectNode) && modifiedAt('node_modules/.package-lock.json') >= modifiedAt('package-lock.json');

if (!isInstalled()) {
  console.log('Installing packages…');
  const args = ['install', '--no-save', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const { status } = spawnSync('npm', args, { cwd: root, stdio: 'inherit', shell: isWindows });
  if (status !== 0) process.exit(status ?? 1);
}

const [command, ...args] = process.argv.slice(2);
const child = spawn(projectNode, [join(root, 'scripts', `${command}.ts`), ...args], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, PATH: [join(root, 'node_modules/.bin'), process.env.PATH].join(delimiter) },
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => child.kill(signal));
// When npm is ended, it ends only the shell between itself and this process. The service would run on unseen.
const parent = process.ppid;
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid === parent || child.kill(), 1000);
child.on('exit', (status) => process.exit(status ?? 1));
