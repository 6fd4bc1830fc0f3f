import { spawn } from 'node:child_process';

const EXTERNAL_PROTOCOLS = ['http:', 'https:', 'mailto:'];

function getOpener(): [program: string, ...args: string[]] {
  if (process.platform === 'darwin') return ['open'];
  return process.platform === 'win32' ? ['rundll32', 'url.dll,FileProtocolHandler'] : ['xdg-open'];
}

/** Opens a web or mail address in the user's own program for it. Any other kind could start anything. */
export function openExternal(address: string, onError: (error: Error) => void) {
  const url = URL.parse(address);
  if (!url || !EXTERNAL_PROTOCOLS.includes(url.protocol)) return;
  const [program, ...args] = getOpener();
  spawn(program, [...args, url.href], { detached: true, stdio: 'ignore' })
    .on('error', onError)
    .unref();
}
