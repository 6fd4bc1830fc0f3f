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
