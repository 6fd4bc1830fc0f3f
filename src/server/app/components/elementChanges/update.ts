import { isEmptyObject, mapValues, omit, pick, pickBy } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isColorNaming } from '#common/colorSwatches/isColorNaming.ts';
import { getTextBases, isMergedText, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import { readTextEdits } from '#common/documentEditor/merge/textEdits.ts';
import { getFieldRules } from '#common/elements/contentFields.ts';
import type { VersionStamp } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE, type RichTextKey } from '#common/elements/elementConstants.ts';
import type { ContentKey, ElementContent } from '#common/elements/elementModel.ts';
import { holdsWork, isBlank, PLACE } from '#common/elements/utils/describeEdits.ts';
import { getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAnnotation, isClone, isColorSwatch, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import {
  compareQuorvineVersions,
  getNextVersionId,
  VersionComparisonResult,
} from '#common/elements/utils/elementVersionComparisonUtils.ts';
import { isSameValue } from '#common/elements/utils/expectedElement.ts';
import { spareChanges } from '#common/elements/utils/replayedChanges.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { getX, getY } from '#common/maths/geometry/dimensionUtil.ts';
import type { Shape } from '#common/maths/geometry/geometryTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { applyReaction, isReactionUpdate } from '#common/reactions/applyReaction.ts';
import { getCellNames } from '#common/table/tableExcerpt.ts';
import { patchContentWithDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { badRequest, forbidden, refuseDifference } from '../../http/refusals.ts';
import { anyFields, flag, lenient, listOf, number, optional, record, shortText, text } from '../../parsers.ts';
import type { Replaced } from '../editLog/editLog.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementStore.ts';
import { type ActionContext, type ActionHandler, toChannels } from '../socket/actionHandler.ts';
import { createAudience, type EntryRelay, getHomeBoardIds, relayEntries } from './audience.ts';
import { couldEdit } from './deletedContents.ts';
import { withMergedDrawing } from './drawingEdits.ts';
import { type ChangeContext, findElement, findWithinReach, requireBits, toClientContent } from './elementChecks.ts';
import { parseContent, parseExpected, parseLocation, parseVersionStamp } from './elementParsers.ts';
import { noteEdit, saveEdited } from './elementWrites.ts';
import { withStoredEdge } from './lineEdits.ts';
import { requireHandMade } from './longContents.ts';
import { moveElement } from './move.ts';
import { getSince, isPlaceHeld } from './overtaken.ts';
import { bringsWork, recall } from './recall.ts';
import { requireReadableText } from './richTextParser.ts';
import { mergeTableEdit, parseTableExcerpt } from './tableEdits.ts';

const parseUpdate = record({
  id: text,
  changes: parseContent,
  updateType: lenient(text),
  meta: parseVersionStamp,
  location: optional(parseLocation),
  isCloneUpdate: lenient(flag),
  cloneId: optional(text),
  tableBase: optional(parseTableExcerpt),
  tableEdit: optional(parseTableExcerpt),
  textBases: optional(anyFields),
  textEdits: optional(anyFields),
  touchedStrokeIds: optional(listOf(text)),
  imageRotation: optional(number),
  reactionLatest: optional(record({ emojiCode: shortText })),
  expected: parseExpected,
});

const parseDiff = record({ changes: record({ textContent: (difference: unknown) => difference }) });

type Update = ReturnType<typeof parseUpdate>;

/** The element to change. An edit of a clone comes addressed to the original, and takes its right from the clone. */
function findTarget(context: ChangeContext, { id, updateType, isCloneUpdate, cloneId }: Update) {
  const element = findElement(context.elements, id);
  const bits = isReactionUpdate(updateType) ? ACCESS_BITS.FEEDBACK : getRequiredSavePermission(element.elementType);
  const clone = isCloneUpdate && cloneId ? findElement(context.elements, cloneId) : undefined;
  if (clone && (!isClone(clone) || clone.content?.linkTo !== id)) throw forbidden();

  requireBits(context, clone && !isDeleted(clone) ? clone._id : id, bits);
  return element;
}

function getAllowedChanges(context: ChangeContext, element: StoredElement, update: Update): ElementContent {
  const { changes, updateType, reactionLatest, tableEdit } = update;
  if (!isReactionUpdate(updateType))
    return toClientContent(context, isClone(element) ? omit(changes, ['linkTo']) : changes);

  if (tableEdit || Object.keys(changes).some((key) => key !== 'reactions')) throw forbidden();
  if (!reactionLatest) throw badRequest('The reaction is missing.');
  return {
    reactions: applyReaction(element.content?.reactions, updateType, context.session.userId, reactionLatest.emojiCode),
  };
}

/** A change is applied whatever version it was made on: the members of a batch all name the one before the batch. */
export function getNextVersion({ meta }: StoredElement, changes: ElementContent, stamp: VersionStamp = {}) {
  const result = compareQuorvineVersions(changes, meta?.versionId, stamp.modifiedVersionId, stamp.versionId);
  const versionId = getNextVersionId(result, meta?.versionId, stamp.versionId);
  return versionId ? { versionId, modifiedVersionId: stamp.modifiedVersionId ?? meta?.versionId } : undefined;
}

/**
 * What others may have written where the changes go, and whether it was shown. Not texts, which are merged, but for the name
 * of a colour, which goes with that.
 */
function getReplacedWork(element: StoredElement, changes: ElementContent): Replaced {
  const isNaming = isColorSwatch(element) && isColorNaming(changes);
  const mayHold = (value: unknown, key: string) => {
    const { holds, goesWith, isPlain } = getFieldRules(key as ContentKey) ?? {};
    return !!goesWith || (!!holds && (isNaming || !(isPlain || isMergedText(key, value))));
  };
  return mapValues(pickBy(changes, mayHold), (_value, key) => element.content?.[key as ContentKey] ?? null);
}

/** Where a board begins on which several people have made room: nothing that one of them has put there is cut off. */
const getSharedOrigin = (a: Shape, b: Shape) => getPoint(Math.min(getX(a), getX(b)), Math.min(getY(a), getY(b)));

/** What was never set reads like what was taken away. */
const readsLike = (value: unknown, content: ElementContent | undefined, key: string) =>
  (isBlank(value) && isBlank(content?.[key as ContentKey])) || isSameValue(value, content?.[key as ContentKey]);

/** What others have not overtaken of an edit that says what it expects. Texts and tables are merged, as in any other. */
function withoutOvertaken(context: ChangeContext, target: StoredElement, update: Update): Update | undefined {
  const { id, changes, location, tableBase, expected } = update;
  // Each reaction is added or taken by itself, whatever others have done.
  if (!expected || isReactionUpdate(update.updateType)) return update;
  const { written, replaced } = getSince(context, id);
  const touchedStrokeIds = update.touchedStrokeIds?.filter((strokeId) => !written?.has(strokeId));
  const isReplay = context.maker?.isReplay;
  const isLed = isLine(target) && !!location && !isReplay;
  if (isLed || (isAnnotation(target) && update.touchedStrokeIds)) {
    // Its place is the frame of all its strokes or of both edges, and so is worked out anew where these are merged.
    if (location?.parentId === target.location?.parentId)
      return { ...update, touchedStrokeIds, ...(isLed && withStoredEdge({ changes, location, expected }, target)) };
    context.noteLeftOut(id, true);
    return undefined;
  }

  const { standing, texts, textBases } = spareChanges(target, changes, expected.changes, written);
  const former = pickBy(pick(replaced, Object.keys(standing)), (value, key) => !readsLike(value, standing, key));
  // The window had not heard of what its step has replaced.
  if (!isEmptyObject(former)) context.noteLeftOut(id);
  const isRoomShared = !isReplay && changes.canvasOrigin && !standing.canvasOrigin;
  const room = isRoomShared && { canvasOrigin: getSharedOrigin(changes.canvasOrigin, target.content?.canvasOrigin) };
  const remaining = { ...standing, ...former, ...texts, ...room };
  const place = location && isPlaceHeld(target, expected.location, written) ? location : undefined;
  const remainder = {
    ...update,
    touchedStrokeIds,
    changes: remaining,
    location: place,
    textBases: { ...update.textBases, ...textBases },
  };
  if (Object.keys(remaining).length === Object.keys(changes).length && place === location) return remainder;

  const isNothingLeft = isEmptyObject(remaining) && !place && !tableBase;
  const isMissed = !!location || Object.entries(changes).some(([key, value]) => !readsLike(value, target.content, key));
  context.noteLeftOut(id, isNothingLeft && isReplay && isMissed);
  return isNothingLeft ? undefined : remainder;
}

/** An undo brings no work of its own, and a clone has got what its deleted original held. */
const isLateWork = (element: StoredElement, { changes, tableEdit, expected, isCloneUpdate }: Update) =>
  isDeleted(element) &&
  !expected &&
  !isCloneUpdate &&
  (bringsWork(element, changes) || (tableEdit?.cells ?? []).some(({ cell }) => cell.value));

/** An undo that writes a text is refused instead: its author is then offered the text for a new note. */
const canBeLeftOut = (sent: Update) =>
  !!sent.expected && getWrittenTexts({ type: ELEMENT_UPDATE, updates: [sent] } as AppAction).length === 0;

/** The whole texts are also what decides whether a deleted element comes back, and what its author is told. */
function withWholeTexts(update: Update, target: StoredElement): Update {
  const { textEdits } = update;
  if (!textEdits) return update;
  const getStored = (key: RichTextKey) => target.content?.[key];
  const texts = isDeleted(target) ? undefined : readTextEdits(textEdits, getStored);
  if (!texts) throw refuseDifference('The whole text is needed.');
  return {
    ...update,
    textEdits: undefined,
    changes: { ...update.changes, ...parseContent(texts) },
    textBases: { ...update.textBases, ...getTextBases(texts, getStored) },
  };
}

function applyUpdate(context: ChangeContext, packed: Update): EntryRelay | undefined {
  const { elements, session } = context;
  const { id, updateType, isCloneUpdate, cloneId } = packed;
  const found = findWithinReach(context, id, canBeLeftOut(packed), () => findTarget(context, packed));
  if (!found) return undefined;
  const sent = withWholeTexts(packed, found);
  const target = isLateWork(found, sent) ? recall(context, id) : found;
  const update = !target || isDeleted(target) ? undefined : withoutOvertaken(context, target, sent);
  if (!target || !update) return undefined;

  const allowed = getAllowedChanges(context, target, update);
  const texts = withMergedTexts(allowed, update.textBases, (key) => target.content?.[key], {
    isReplay: !!sent.expected,
  });
  const edit = { changes: texts, location: update.location };
  const { changes, location } = withMergedDrawing(edit, update, target);
  const table = mergeTableEdit({ ...update, changes }, target.content, update.expected && getSince(context, id));
  if (table && !table.isAsSent) context.noteLeftOut(id);
  const written = { ...changes, ...table?.content };
  requireHandMade(target.elementType, written, target.content);
  const meta = isReactionUpdate(updateType) ? undefined : getNextVersion(target, written, update.meta);
  const content = { ...target.content, ...written };
  saveEdited(context, { ...target, content, meta: { ...target.meta, ...meta } }, target);
  const isElsewhere = !!location && location.parentId !== target.location?.parentId;
  const isWork = holdsWork(written, context.isSilent) || isElsewhere;
  const parts = [...(table ? getCellNames(table.tableEdit) : []), ...(update.touchedStrokeIds ?? [])];
  const edited = { id, fields: [...getContentKeys(changes), ...parts, ...(location ? [PLACE] : [])], isWork };
  noteEdit(context, edited, { ...getReplacedWork(target, changes), ...table?.replaced });
  if (isCloneUpdate && cloneId) noteEdit(context, { id: cloneId, fields: [], isWork });
  const told = table ? { changes: omit(written, ['tableContent']), tableEdit: table.tableEdit } : { changes };
  const relayMove = location && moveElement(context, id, location);

  const findBoardId = createAudience(elements, id);
  const reactionLatest = update.reactionLatest && { ...update.reactionLatest, userId: session.userId };
  return (receiver) => {
    const move = relayMove?.(receiver);
    const boardId = findBoardId(receiver);
    // Who sees the element leave does not see what it becomes elsewhere.
    if (!boardId) return move && { ...move, entry: { ...move.entry, changes: {} } };

    return {
      entry: { id, ...move?.entry, ...told, meta, updateType, isCloneUpdate, cloneId, reactionLatest },
      activity: { boardId, ...move?.activity },
    };
  };
}

const updateElement = (context: ActionContext, update: Update) => context.limitTime(() => applyUpdate(context, update));

export const handleUpdate: ActionHandler = (action, context) =>
  relayEntries(
    'updates',
    listOf(parseUpdate)(action.updates).map((update) => updateElement(context, update)),
  );

export const handleMoveAndUpdate: ActionHandler = (action, context) => {
  const relay = updateElement(context, { ...parseUpdate(action), location: parseLocation(action.location) });
  return (receiver) => {
    const seen = relay?.(receiver);
    if (!seen) return undefined;
    return { ...seen.entry, activity: seen.activity };
  };
};

/** A sender that is refused with a code takes the newer text; without a code, it sends its own whole. */
export const handleDiffUpdate: ActionHandler = (action, context) => {
  const update = parseUpdate({ ...action, changes: {}, location: undefined, updateType: undefined });
  const target = findTarget(context, update);
  if (isDeleted(target) && !couldEdit(context, target._id)) return undefined;

  const { changes } = parseDiff(action);
  requireReadableText(action.wholeText);
  const { modifiedVersionId, versionId } = update.meta ?? {};
  const order = compareQuorvineVersions(changes, target.meta?.versionId, modifiedVersionId, versionId);
  if (order === VersionComparisonResult.IGNORE_CHANGE)
    throw refuseDifference('The stored text is newer.', 'IGNORE_CHANGE');

  const textContent = patchContentWithDiff(target.content?.textContent, changes.textContent);
  if (!textContent) throw refuseDifference('The whole text is needed.');

  const relay = updateElement(context, { ...update, changes: parseContent({ textContent }) });
  return (receiver) => {
    const seen = relay?.(receiver);
    return seen && { ...seen.entry, changes, activity: seen.activity };
  };
};

export const handleForceLoad: ActionHandler = (action, context) => {
  const { _id: id, elementType } = findElement(context.elements, text(action.id));
  requireBits(context, id, getRequiredSavePermission(elementType));
  const boardIds = getHomeBoardIds(context.elements, id);
  return toChannels(boardIds, { id, activity: { boardId: boardIds[0] } });
};
