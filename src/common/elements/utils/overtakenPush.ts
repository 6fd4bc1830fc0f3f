import { isEqual } from 'es-toolkit';
import type { ElementMove } from '../elementActionTypes.ts';
import type { ElementLocation } from '../elementModel.ts';

const getPlace = ({ parentId, section, position }: ElementLocation) => [parentId, section, position?.x, position?.y];

/** Whether somebody moved the element before the push arrived. Then it is not in the way where the push knew it. */
export const isOvertakenPush = (
  { from, autoPush }: Pick<ElementMove, 'from' | 'autoPush'>,
  stored: ElementLocation | undefined,
) => !!autoPush && !!from && !!stored && !isEqual(getPlace(from), getPlace(stored));
