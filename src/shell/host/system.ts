import { execFile, spawn } from 'node:child_process';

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

function getThemeQuery(): [program: string, args: string[], darkAnswer: RegExp] {
  if (process.platform === 'darwin') return ['defaults', ['read', '-g', 'AppleInterfaceStyle'], /Dark/];
  if (process.platform !== 'win32')
    return ['gsettings', ['get', 'org.gnome.desktop.interface', 'color-scheme'], /dark/];
  const key = 'HKCU\\Software\\Microsoft\\Windows\\CurrentVersion\\Themes\\Personalize';
  return ['reg', ['query', key, '/v', 'AppsUseLightTheme'], /0x0/];
}

/** A system that does not say counts as light. */
export function prefersDark() {
  const [program, args, darkAnswer] = getThemeQuery();
  return new Promise<boolean>((resolve) => {
    execFile(program, args, { timeout: 2000 }, (_error, output) => resolve(darkAnswer.test(output)));
  });
}
