import { prop } from '../utils/immutableHelper.ts';
import type { BoardIcon } from './iconTypes.ts';

/** A board icon record, plain or persistent. */
export type MaybeIcon = object | null | undefined;

const textField = (key: string) => (icon: MaybeIcon) => {
  const value = prop<unknown>(key, icon);
  return typeof value === 'string' ? value : undefined;
};

export const getIconSvg = textField('svg');
export const getIconString = textField('string');
export const getIconFetching = (icon: MaybeIcon) => prop<unknown>('fetching', icon) === true;

export const withoutFetching = ({ fetching, ...icon }: BoardIcon) => (Object.keys(icon).length > 0 ? icon : null);

/** For content that leaves its element: a search ends only on the element for which it was started. */
export const withoutIconSearch = <Content extends { icon?: BoardIcon | null } | undefined>(content: Content) =>
  content?.icon?.fetching ? { ...content, icon: withoutFetching(content.icon) } : content;

const SHAPE = /<(?:path|circle|ellipse|rect|line|polyline|polygon) [^<>&:;(]*\/>/.source;
const PLAIN_DRAWING = new RegExp(`^<svg xmlns="http://www.w3.org/2000/svg"[^<>&:;(]*>(?:${SHAPE})*</svg>$`);

/**
 * Whether the markup is of the kind that the service draws: shapes beside each other. What nests or repeats them, or brings
 * effects and pictures by a style, could go on until no window that shows it answers any more.
 */
export const isPlainDrawing = (markup: string) => PLAIN_DRAWING.test(markup);
