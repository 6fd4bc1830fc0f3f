// Each getter takes a point, a rectangle or a measurement, plain or persistent. Zero and not-a-number count as missing.
import { prop } from '../../utils/immutableHelper.ts';

export const asNum = (value: unknown) => (typeof value === 'number' && value) || 0;

export const getX = (shape: unknown) => asNum(prop('x', shape)) || asNum(prop('left', shape));
export const getY = (shape: unknown) => asNum(prop('y', shape)) || asNum(prop('top', shape));
