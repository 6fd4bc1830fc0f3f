import { isEqual } from 'es-toolkit';
import type { ElementMove } from '../elementActionTypes.ts';
import type { ElementLocation } from '../elementModel.ts';

const getPlace = ({ parentId, section, position }: ElementLocation) => [parentId, section, position?.x, position?.y];

/** Somebody has moved the element before the push arrived, which knew it elsewhere. Then it is not in the way there. */
export const isOvertakenPush = (
  { from, autoPush }: Pick<ElementMove, 'from' | 'autoPush'>,
  stored: ElementLocation | undefined,
) => !!autoPush && !!from && !!stored && !isEqual(getPlace(from), getPlace(stored));
