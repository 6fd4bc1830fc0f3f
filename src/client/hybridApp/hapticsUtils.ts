import { logger } from '../logger/logger.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';

const impact = (style: 'LIGHT' | 'MEDIUM') =>
  void getNativePlugin('Haptics')
    ?.impact({ style })
    .catch((error) => logger.error('Haptics error', error));

export const hapticsImpactLight = () => impact('LIGHT');
export const hapticsImpactMedium = () => impact('MEDIUM');
