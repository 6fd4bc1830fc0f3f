// All that the rest of the shell knows of the host.

export type WindowMessageChannel = 'client-action' | 'qv-token';
export type WindowRequestChannel = 'sync-request-state' | 'sync-request-session-id';

/** What the host offers to the script that runs in the window before the page. */
export type BridgeScriptHost = {
  readonly launchArguments: readonly string[];
  /** Stops the page until the shell has answered. Browsers refuse it while the page is closing. */
  requestSync(channel: WindowRequestChannel): unknown;
  /** Ordered, and arrives even from `beforeunload`. Throws for a payload that JSON refuses. */
  send(channel: WindowMessageChannel, payload?: unknown): void;
  /** Gets exactly the actions that the shell has sent since it answered "sync-request-state". */
  onRemoteAction(listener: (action: unknown) => void): void;
  expose(name: '__clientconf' | 'desktopIntegration', value: unknown): void;
};

export type HostWindowOptions = {
  /** Reaches the window as source text, so it can use nothing but its argument and the page's globals. */
  bridgeScript(host: BridgeScriptHost): void;
  launchArguments: string[];
};

export type HostWindow = {
  /** Settles when the window has gone, after its last message. */
  closed: Promise<void>;
  /** While there is a question, the user must confirm it to close the window. */
  setCloseQuestion(question: string | undefined): void;
};

export type HostMessages = {
  /** The page stands still meanwhile, so `answer` must not wait for anything. */
  answerSync(channel: WindowRequestChannel, answer: () => unknown): void;
  on(channel: WindowMessageChannel, listener: (payload: unknown) => void): void;
  /** Ordered. Without a window it does nothing. Throws for an action that JSON refuses. */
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
  /** Opens the one window. Rejects with a sentence for the user. */
  openWindow(options: HostWindowOptions): Promise<HostWindow>;
  /** Settles when the user has dismissed it, or at once when there is no window to show it in. */
  showErrorBox(text: string): Promise<void>;
  /** Runs however the process ends, short of being killed. For synchronous work only. */
  onQuit(handler: () => void): void;
  /** Lets the page hand over its last typing, closes window and browser without a question, and ends the process. */
  quit(status?: number): Promise<never>;
};
