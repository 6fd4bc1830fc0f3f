import { prop } from '../utils/immutableHelper.ts';

/** A board icon record, plain or persistent. */
export type MaybeIcon = object | null | undefined;

const textField = (key: string) => (icon: MaybeIcon) => {
  const value = prop<unknown>(key, icon);
  return typeof value === 'string' ? value : undefined;
};

export const getIconSvg = textField('svg');
export const getIconString = textField('string');
export const getIconFetching = (icon: MaybeIcon) => prop<unknown>('fetching', icon) === true;

const SHAPE = /<(?:path|circle|ellipse|rect|line|polyline|polygon) [^<>&:;(]*\/>/.source;
const PLAIN_DRAWING = new RegExp(`^<svg xmlns="http://www.w3.org/2000/svg"[^<>&:;(]*>(?:${SHAPE})*</svg>$`);

/**
 * Whether the markup is of the kind that the service draws: shapes beside each other. What nests or repeats them, or brings
 * effects and pictures by a style, could go on until no window that shows it answers any more.
 */
export const isPlainDrawing = (markup: string) => PLAIN_DRAWING.test(markup);
