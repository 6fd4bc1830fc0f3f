/** The last outcome of every address that this window has asked for. */
const outcomes = new Map<string, 'loaded' | 'failed'>();

export const hasProgressiveImageLoaded = (source: string) => outcomes.get(source) === 'loaded';
export const hasProgressiveImageFailed = (source: string) => outcomes.get(source) === 'failed';

export const markProgressiveImageAsLoaded = ({ source }: { source: string }) => void outcomes.set(source, 'loaded');
export const markProgressiveImageAsFailed = ({ source }: { source: string }) => void outcomes.set(source, 'failed');
