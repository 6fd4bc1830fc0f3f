export const ZOOM_UNIT = '%';

export const getZoomTextInUnits = (percentage: number) => `${Math.round(percentage)}${ZOOM_UNIT}`;
