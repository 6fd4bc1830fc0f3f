// Nobody deletes more than they know of: a window may hold an old copy of what lies in an element, or none.
import { isEqual } from 'es-toolkit';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import { holdsOnlyCopies } from '#common/elements/utils/undoRules.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ChangeContext } from './elementChecks.ts';
import { createGround } from './ground.ts';

type KnownWork = { knownWork?: readonly string[]; isUndoOrRedo?: boolean };

/** Whether the sender of a deletion knows of all that would be lost. */
export const isKnownWhole = (
  context: Pick<ChangeContext, 'elements' | 'comments'>,
  element: StoredElement,
  { knownWork = [], isUndoOrRedo }: KnownWork,
) =>
  isEqual(isUndoOrRedo ? getHandWork(element) : getWork(element), knownWork) &&
  holdsOnlyCopies(createGround(context), element._id);
