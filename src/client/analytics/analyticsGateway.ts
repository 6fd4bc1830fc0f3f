import { logger } from '../logger/logger.ts';
import { hasAnalyticsConsent, isAnalyticsAllowed } from './analyticsConsent.ts';
import type { AnalyticsEventRequest } from './analyticsEventTypes.ts';
import type { analyticsServices } from './analyticsServices.ts';
import { type Attributes, pageClients } from './pageClients.ts';

type Task = (services: typeof analyticsServices) => void;

let queue: Promise<unknown> = Promise.resolve();

/** Tasks run in the order of the calls, once the services' code is there. A failure never reaches the caller. */
export function runAnalyticsTask(task: Task) {
  queue = queue
    .then(async () => task((await import('./analyticsServices.ts')).analyticsServices))
    .catch((error) => logger.warn('An analytics call failed', error));
}

/** Without configuration and consent nothing is loaded, kept for later or sent. */
export function withAnalytics(task: Task) {
  if (isAnalyticsAllowed()) runAnalyticsTask(task);
}

export function withPerformanceMonitor(task: (monitor: typeof analyticsServices.monitor) => void) {
  if (pageClients.newrelic && hasAnalyticsConsent()) runAnalyticsTask(({ monitor }) => task(monitor));
}

export const sendAmplitudeEvent = (request: AnalyticsEventRequest) =>
  withAnalytics(({ product }) => product.sendEvent(request));

/** An event that also marks the user as one who has tried the feature. */
export const sendFeatureEvent = (...event: Parameters<typeof analyticsServices.product.sendFeatureEvent>) =>
  withAnalytics(({ product }) => product.sendFeatureEvent(...event));

/** An event that the support staff see beside a conversation. */
export const analyticsEvent = (name: string, metadata?: Attributes) =>
  withAnalytics(({ chat }) => chat.trackEvent(name, metadata));

export const getAmplitudeDeviceId = () => (isAnalyticsAllowed() ? pageClients.amplitude?.getDeviceId() : undefined);
