import type { ReportLevel } from './errorReporting.ts';

export type Attributes = Record<string, unknown>;

type MessageHandler = { postMessage: (message: object) => unknown };

/** The id by which the performance monitor knows everybody who is not signed in. */
export const GUEST_ID = 'guest';

export type PerformanceAgent = {
  setApplicationVersion: (version?: string) => void;
  setUserId: (id: string) => void;
  setCustomAttribute: (name: string, value: unknown) => void;
  finished: (time: number) => void;
  addPageAction: (name: string, attributes: Attributes) => void;
};

/** What the scripts of outside services put on the page. None is part of this build: an operator has to add them. */
export const pageClients = globalThis as {
  amplitude?: {
    init: (apiKey?: string) => void;
    setUserId: (id: string | null) => void;
    setUserProperties: (properties: Attributes) => void;
    logEvent: (eventType: string, properties?: Attributes) => void;
    getDeviceId: () => string | undefined;
  };
  Intercom?: (operation: string, data?: unknown, metadata?: unknown) => void;
  newrelic?: PerformanceAgent;
  Rollbar?: { configure: (settings: Attributes) => void } & Partial<
    Record<ReportLevel, (title: string, error: Error | undefined, record: Attributes) => void>
  >;
  grecaptcha?: {
    ready: (run: () => void) => void;
    execute: (siteKey: string, options: { action: string }) => Promise<string>;
  };
  /** Present only in the web view of the iOS app. */
  webkit?: {
    messageHandlers?: { quorvineAmplitudeAnalytics?: MessageHandler; quorvineIntercomAnalytics?: MessageHandler };
  };
};
