import type { ElementId } from '../elements/elementModel.ts';
import { toBase62 } from './base62.ts';
import { padLeft } from './padLeft.ts';
import { createTimestamp } from './timestamp.ts';
import { TICK_MAX } from './uidConstants.ts';

export const createElementId = (clientId: string, tick: number, time = Date.now()): ElementId =>
  createTimestamp(time) + clientId + padLeft(toBase62(tick % TICK_MAX), '00');
