import { analyticsSession } from './analyticsSession.ts';
import { amplitudeService } from './product/amplitudeService.ts';
import { featureEvents } from './product/featureEvents.ts';
import { intercomService } from './supportChat/intercomService.ts';
import { performanceMonitor } from './timing/performanceMonitor.ts';

/** All that talks to an outside service. Only the gateway loads it, so that it stays a bundle of its own. */
export const analyticsServices = {
  session: analyticsSession,
  product: amplitudeService,
  events: featureEvents,
  chat: intercomService,
  monitor: performanceMonitor,
};
