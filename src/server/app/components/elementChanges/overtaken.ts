import type { ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { PLACE } from '#common/elements/utils/describeEdits.ts';
import { isAt } from '#common/elements/utils/expectedElement.ts';
import type { StoredElement } from '../elementStore/elementStore.ts';
import type { ChangeContext } from './elementChecks.ts';

/** What others have written into the element since the step that is replayed. Nothing where that is not known. */
export const getWrittenSince = ({ editLog, maker }: ChangeContext, id: ElementId) =>
  maker && editLog.getWrittenSince(id, maker);

/** The same, and what the step had replaced, which its window may not have heard of. */
export const getSince = (context: ChangeContext, id: ElementId) => ({
  written: getWrittenSince(context, id),
  replaced: context.maker?.isReplay ? context.editLog.getReplaced(id, context.maker) : {},
});

/** Whether nobody else has put the element anywhere since. A push by a growing neighbour is nobody's wish. */
export const isPlaceHeld = (
  element: StoredElement,
  expected: ElementLocation | undefined,
  written: ReadonlySet<string> | undefined,
) => (written ? !written.has(PLACE) : isAt(element, expected));
