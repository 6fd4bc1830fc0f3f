import type { ClientConfig } from '#common/config/clientConfig.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import type { NativePlugins } from './nativePlugins.ts';

type EarlyAnswer = { response: Response; data: unknown };

/** By address. One that has failed answers nothing. */
export type EarlyAnswers = {
  token: string | null;
  answers: Record<string, Promise<EarlyAnswer | undefined> | undefined>;
};

type HostGlobals = {
  /** Set by the served page, the bridge script or the shell's entry, before any other module loads. */
  __clientconf?: Partial<ClientConfig>;
  /** What the page's head has asked for before the other scripts arrived. */
  earlyAnswers?: EarlyAnswers;
  /** Only in the desktop window. */
  desktopIntegration?: DesktopIntegration;
  /** Only in the shell process. */
  qvSession?: { sessionId: string };
  /** The client of a web firewall in front of the service, where the page loads one. */
  AwsWafIntegration?: { getToken(): Promise<string> };
  /** Only in the native phone and tablet apps. */
  Capacitor?: { getPlatform(): string; convertFileSrc?(uri: string): string; Plugins?: NativePlugins };
  __quorvineCapacitor?: { getAppVersion(): string; getAppBuild(): string };
  /** Only in the iOS web view app, which calls `getElementBoundingRect` in turn. */
  webkit?: { messageHandlers?: { quorvineDownloader?: { postMessage(message: unknown): void } } };
  getElementBoundingRect?: (selector: string) => unknown;
};

/** The global object, seen as the names that whoever hosts this code may have put on it. */
export const hostGlobals = globalThis as HostGlobals;

/** Node has a `navigator` and web storage of its own, so only `document` tells a page from the shell or a worker. */
export const getPageWindow = () => (typeof document === 'undefined' ? undefined : window);

export const getDesktopIntegration = () => hostGlobals.desktopIntegration;
