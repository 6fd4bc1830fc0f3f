export type BridgeAction = { type: string; [field: string]: unknown };

/** What the shell offers to the page of the desktop window. Only plain data crosses it. */
export type DesktopIntegration = {
  /** The shell's state as plain data, or nothing when it has none. Blocks the page until the shell answers. */
  requestStateSync(): unknown;
  requestSessionIdSync(): string;
  /** The listener gets every action of the shell's store that did not come from the window. */
  registerRemoteListener(listener: (event: unknown, action: BridgeAction) => void): void;
  sendClientAction(action: BridgeAction): void;
  addFullscreenClass(): void;
  removeFullscreenClass(): void;
  /** Passes on the token of the sign-in, and none on sign-out. */
  setQvToken(token?: string): void;
};
