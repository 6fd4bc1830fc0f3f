// All that the rest of the shell knows of the host.
import type { IncomingHttpHeaders } from 'node:http';
import type { HostUpdater } from './updater/updaterTypes.ts';

export type WindowMessageChannel = 'client-action' | 'qv-token';
export type WindowRequestChannel = 'sync-request-state' | 'sync-request-session-id';

/** What the host offers to the script that runs in the window before the page. */
export type BridgeScriptHost = {
  readonly launchArguments: readonly string[];
  /** Stops the page until the shell has answered. Browsers refuse it while the page is closing. */
  requestSync(channel: WindowRequestChannel): unknown;
  /** Messages arrive in order, even from `beforeunload`. Throws for a payload that JSON refuses. */
  send(channel: WindowMessageChannel, payload?: unknown): void;
  /** Gets exactly the actions that the shell has sent since it answered "sync-request-state". */
  onRemoteAction(listener: (action: unknown) => void): void;
  expose(name: '__clientconf' | 'desktopIntegration', value: unknown): void;
};

export type HostWindowOptions = {
  /** Scripts that reach the window as source text, and so can use nothing but their argument and the page's globals. */
  bridgeScripts: ((host: BridgeScriptHost) => void)[];
  launchArguments: string[];
  /** Where pictures come from, other than the window's own address. */
  pictureOrigins: string[];
  /** The window never leaves its origin and opens no other: an address that lies elsewhere comes here. */
  onLink(address: string): void;
};

type EditRole = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'pasteandmatchstyle' | 'delete' | 'selectall';
type ViewRole = 'resetzoom' | 'zoomin' | 'zoomout' | 'togglefullscreen';
/** A standard entry: the host gives its text, keys and behaviour. */
export type MenuRole = EditRole | ViewRole | 'quit' | 'close' | 'minimize' | 'window' | 'help';

export type MenuEntry =
  | 'separator'
  | { role: MenuRole; submenu?: MenuEntry[] }
  | {
      label: string;
      /** Such as "CmdOrCtrl+Alt+I". */
      accelerator?: string;
      /** Makes the entry a check box. */
      checked?: boolean;
      click?(entry: { checked: boolean }): void;
      submenu?: MenuEntry[];
    };

/** The first button is the default. */
export type HostQuestion = { title: string; message: string; buttons: string[] };

export type ThemeSource = 'light' | 'dark' | 'system';

export type ServiceProxy = { origin: string; rewriteHeaders(headers: IncomingHttpHeaders): IncomingHttpHeaders };

export type HostWindow = {
  /** Settles when the window has gone, after its last message. */
  closed: Promise<void>;
  /** While there is a question, the user must confirm it to close the window. */
  setCloseQuestion(question: Omit<HostQuestion, 'buttons'> | undefined): void;
  setMenu(template: MenuEntry[]): void;
  /** `betweenPages` runs after the last message of the old page, and before the new one takes the state. */
  reload(betweenPages: () => void): void;
  toggleDevTools(): void;
  /** Shows a foreign page in a window of its own, which has an address bar. No other program learns the address. */
  openPage(url: string): void;
  copyText(text: string): void;
};

export type HostMessages = {
  /** The page stands still meanwhile, so `answer` must not wait for anything. */
  answerSync(channel: WindowRequestChannel, answer: () => unknown): void;
  on(channel: WindowMessageChannel, listener: (payload: unknown) => void): void;
  /** Actions arrive in order. Without a window they are dropped. Throws for an action that JSON refuses. */
  sendRemoteAction(action: object): void;
};

/** Every read goes to the file. */
export type HostSettings = {
  get(key: string): unknown;
  set(key: string, value: unknown): void;
  delete(key: string): void;
};

export type Host = {
  messages: HostMessages;
  settings: HostSettings;
  updater: HostUpdater;
  /** Opens the one window. Rejects with a sentence for the user. */
  openWindow(options: HostWindowOptions): Promise<HostWindow>;
  /** Settles when the user has dismissed the box, or at once when there is no window to show it in. */
  showErrorBox(text: string): Promise<void>;
  /** Web and mail addresses only. */
  openExternal(address: string): void;
  /** Answers the path under which the window's own page, and nobody else, reaches that origin. */
  proxyService(proxy: ServiceProxy): string;
  prefersDark(): Promise<boolean>;
  /** The colour scheme that the page and its frames take for the system's. */
  setThemeSource(source: ThemeSource): void;
  /** Both events come after the sleep, one after the other. */
  onPower(event: 'suspend' | 'resume', listener: () => void): void;
  /** Runs however the process ends, short of being killed. For synchronous work only. */
  onQuit(handler: () => void): void;
  /** Lets the page hand over its last typing, closes window and browser without a question, and ends the process. */
  quit(status?: number): Promise<never>;
};
