export const ATTACH_MODE_START = 'ATTACH_MODE_START';
export const ATTACH_MODE_END = 'ATTACH_MODE_END';

export const AttachModeType = { HOT_SPOT: 'HOT_SPOT', LINE_EDGE: 'LINE_EDGE' } as const;
export type AttachModeType = (typeof AttachModeType)[keyof typeof AttachModeType];
