/*
 * Finds a browser by listing the paths where one may be and taking the first that exists, or
 * undefined if none does. The platform decides which folders and program names `combine` joins,
 * and the order of the lists is the order of preference.
 */
import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import { delimiter, join } from 'node:path';

const LINUX_PROGRAMS = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
];
const MAC_PROGRAMS = ['Google Chrome', 'Microsoft Edge', 'Chromium'].map(
  (name) => `${name}.app/Contents/MacOS/${name}`,
);
const WINDOWS_PROGRAMS = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
  'Chromium\\Application\\chrome.exe',
];

/**
 * Programs are the outer loop, so preference goes before folder: `chromium` in the last folder of
 * PATH wins over `google-chrome` in the first. Folders that are undefined or empty drop out, such
 * as a Windows variable that is not set.
 */
const combine = (folders: (string | undefined)[], programs: string[]) =>
  programs.flatMap((program) => folders.flatMap((folder) => (folder ? [join(folder, program)] : [])));

function listCandidates(env: NodeJS.ProcessEnv) {
  const pathFolders = env.PATH?.split(delimiter) ?? [];
  // The value is tried as a path first and then as a program name in the folders of PATH. If
  // neither exists, nothing is found: the installed browsers are not tried in its place.
  if (env.QUORVINE_BROWSER) return [env.QUORVINE_BROWSER, ...combine(pathFolders, [env.QUORVINE_BROWSER])];
  switch (process.platform) {
    case 'darwin':
      return combine(['/Applications', join(homedir(), 'Applications')], MAC_PROGRAMS);
    case 'win32':
      return combine([env.ProgramFiles, env['ProgramFiles(x86)'], env.LOCALAPPDATA], WINDOWS_PROGRAMS);
    default:
      return combine(pathFolders, LINUX_PROGRAMS);
  }
}

/** The program file of an installed Chromium, Chrome or Edge. */
export const locateBrowser = (env: NodeJS.ProcessEnv) => listCandidates(env).find((file) => existsSync(file));

/** Debian's Chromium without windows, unless another browser is asked for. It does for whoever only looks at pages. */
export const locateHeadlessShell = ({ PATH, QUORVINE_BROWSER }: NodeJS.ProcessEnv) =>
  QUORVINE_BROWSER ? undefined : combine(PATH?.split(delimiter) ?? [], ['chromium-headless-shell']).find(existsSync);
