// What others have overtaken of an edit that says what it expects to find: an undo, or one that brings more than its user has
// touched.
import { isEmptyObject, pick, pickBy } from 'es-toolkit';
import type { ElementContent, ElementId, ElementLocation } from '#common/elements/elementModel.ts';
import { isBlank, PLACE } from '#common/elements/utils/describeEdits.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { isAt, isSameValue } from '#common/elements/utils/expectedElement.ts';
import { spareChanges } from '#common/elements/utils/replayedChanges.ts';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Shape } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { isReactionUpdate } from '#common/reactions/applyReaction.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { ChangeContext } from './elementChecks.ts';
import { withStoredEdge } from './lineEdits.ts';
import type { Update } from './update.ts';

/**
 * What others have written into the element since the step that is replayed, if that is known, and what the step had
 * replaced, which its window may not have heard of.
 */
export const getSince = ({ editLog, maker }: ChangeContext, id: ElementId) => ({
  written: maker && editLog.getWrittenSince(id, maker),
  replaced: maker?.isReplay ? editLog.getReplaced(id, maker) : {},
});

/** Whether nobody else has put the element anywhere since. A push by a growing neighbour is nobody's wish. */
export const isPlaceHeld = (
  element: StoredElement,
  expected: ElementLocation | undefined,
  written: ReadonlySet<string> | undefined,
) => (written ? !written.has(PLACE) : isAt(element, expected));

/** What was never set reads like what was taken away. */
const readsLike = (value: unknown, held: unknown) => (isBlank(value) && isBlank(held)) || isSameValue(value, held);

/** Where a board begins on which several people have made room: nothing that one of them has put there is cut off. */
const getSharedOrigin = (a: Shape, b: Shape) => getPoint(Math.min(getX(a), getX(b)), Math.min(getY(a), getY(b)));

/** A drawing's place is the frame of all its strokes, that of a line one of both edges: where these are merged, it is new. */
function withMergedFrame(target: StoredElement, update: Update, isLed: boolean) {
  const { changes, location, expected } = update;
  if (!location || location.parentId !== target.location?.parentId) return undefined;
  return isLed ? { ...update, ...withStoredEdge({ changes, location, expected }, target) } : update;
}

/** The edit without what others have overtaken. Texts and tables are merged, as in any other. Nothing when nothing is left. */
export function withoutOvertaken(context: ChangeContext, target: StoredElement, update: Update): Update | undefined {
  const { id, expected } = update;
  // Each reaction is added or taken by itself, whatever others have done.
  if (!expected || isReactionUpdate(update.updateType)) return update;
  const isReplay = context.maker?.isReplay;
  const { written, replaced } = getSince(context, id);
  const touchedStrokeIds = update.touchedStrokeIds?.filter((strokeId) => !written?.has(strokeId));
  if (touchedStrokeIds?.length !== update.touchedStrokeIds?.length) context.noteLeftOut(id);

  const isLed = isLine(target) && !!update.location && !isReplay;
  if (isLed || (isAnnotation(target) && touchedStrokeIds)) {
    const framed = withMergedFrame(target, { ...update, touchedStrokeIds }, isLed);
    if (!framed) context.noteLeftOut(id, true);
    return framed;
  }

  // Of a drawing, each stroke goes by itself.
  const overtaken =
    written && touchedStrokeIds?.length ? new Set([...written].filter((field) => field !== 'drawing')) : written;
  const { standing, texts, textBases } = spareChanges(target, update.changes, expected.changes, overtaken);
  // The window had not heard of what its step has replaced.
  const unheard = pickBy(
    pick(replaced, Object.keys(standing)),
    (value, key) => !readsLike(value, standing[key as never]),
  );
  const changes: ElementContent = { ...standing, ...unheard, ...texts };
  if (!isReplay && update.changes.canvasOrigin && !standing.canvasOrigin)
    changes.canvasOrigin = getSharedOrigin(update.changes.canvasOrigin, target.content?.canvasOrigin);
  const location = isPlaceHeld(target, expected.location, written) ? update.location : undefined;

  const isWhole = Object.keys(changes).length === Object.keys(update.changes).length && location === update.location;
  const isNothing = !isWhole && isEmptyObject(changes) && !location && !update.tableBase;
  const isMissed = () =>
    !!update.location ||
    Object.entries(update.changes).some(([key, value]) => !readsLike(value, getContentField(target, key as never)));
  if (!isWhole || !isEmptyObject(unheard)) context.noteLeftOut(id, isNothing && isReplay && isMissed());
  return isNothing
    ? undefined
    : { ...update, touchedStrokeIds, changes, location, textBases: { ...update.textBases, ...textBases } };
}
