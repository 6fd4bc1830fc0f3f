// Each reads a point, a rectangle or a measurement, plain or persistent; what is missing is 0.
import { prop } from '../../utils/immutableHelper.ts';

export const getX = (shape: unknown) => prop<number>('x', shape) ?? prop<number>('left', shape) ?? 0;
export const getY = (shape: unknown) => prop<number>('y', shape) ?? prop<number>('top', shape) ?? 0;
