import { isEmptyObject, mapValues, omit, pickBy } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { isColorNaming } from '#common/colorSwatches/isColorNaming.ts';
import { getTextBases, isMergedText, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import { readTextEdits } from '#common/documentEditor/merge/textEdits.ts';
import { getFieldRules } from '#common/elements/contentFields.ts';
import type { VersionStamp } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_UPDATE, type RichTextKey } from '#common/elements/elementConstants.ts';
import type { ContentKey, ElementContent, ElementId } from '#common/elements/elementModel.ts';
import { holdsWork, PLACE } from '#common/elements/utils/describeEdits.ts';
import { getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { getRequiredSavePermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isClone, isColorSwatch } from '#common/elements/utils/elementTypeUtils.ts';
import {
  compareQuorvineVersions,
  getNextVersionId,
  VersionComparisonResult,
} from '#common/elements/utils/elementVersionComparisonUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { ACCESS_BITS } from '#common/permissions/permissionBitsConstants.ts';
import { applyReaction, isReactionUpdate } from '#common/reactions/applyReaction.ts';
import { getCellNames } from '#common/table/tableExcerpt.ts';
import { patchContentWithDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { badRequest, forbidden, refuseDifference } from '../../http/refusals.ts';
import { anyFields, flag, lenient, listOf, number, optional, record, shortText, text } from '../../parsers.ts';
import type { Replaced } from '../editLog/editLog.ts';
import { isRemoved } from '../elementStore/elementPath.ts';
import { isDeleted, type StoredElement } from '../elementStore/elementRows.ts';
import { type ActionContext, type ActionHandler, toChannels } from '../socket/actionHandler.ts';
import { createAudience, type EntryRelay, getHomeBoardIds, relayEntries } from './audience.ts';
import { couldEdit } from './deletedContents.ts';
import { withMergedDrawing } from './drawingEdits.ts';
import {
  type ChangeContext,
  findElement,
  findWithinReach,
  isThrownAwayByOthers,
  requireBits,
  toClientContent,
} from './elementChecks.ts';
import { parseContent, parseExpected, parseLocation, parseVersionStamp } from './elementParsers.ts';
import { noteEdit, saveEdited } from './elementWrites.ts';
import { requireHandMade } from './longContents.ts';
import { moveElement } from './move.ts';
import { getSince, withoutOvertaken } from './overtaken.ts';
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

export type Update = ReturnType<typeof parseUpdate>;

/** The element to change. An edit of a clone comes addressed to the original, and takes its right from the clone. */
function findTarget(context: ChangeContext, { id, updateType, isCloneUpdate, cloneId }: Update) {
  const element = findElement(context.elements, id);
  const bits = isReactionUpdate(updateType) ? ACCESS_BITS.FEEDBACK : getRequiredSavePermission(element.elementType);
  const clone = isCloneUpdate && cloneId ? findElement(context.elements, cloneId) : undefined;
  if (clone && (!isClone(clone) || clone.content?.linkTo !== id)) throw forbidden();
  const isClosed = clone && isRemoved(context.elements, clone._id) && isThrownAwayByOthers(context, clone);
  requireBits(context, clone && !isDeleted(clone) && !isClosed ? clone._id : id, bits);
  return element;
}

function getAllowedChanges(context: ChangeContext, element: StoredElement, update: Update): ElementContent {
  const { changes, updateType, reactionLatest, tableEdit } = update;
  if (!isReactionUpdate(updateType))
    return toClientContent(
      context,
      element._id,
      omit(changes, isClone(element) ? ['reactions', 'linkTo'] : ['reactions']),
    );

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

/** What an edit comes to, where others may have changed the element since its sender has last heard of it. */
function resolveUpdate(context: ChangeContext, target: StoredElement, sent: Update) {
  const update = withoutOvertaken(context, target, sent);
  if (!update) return undefined;
  const getStored = (key: RichTextKey) => target.content?.[key];
  const allowed = getAllowedChanges(context, target, update);
  const changes = withMergedTexts(allowed, update.textBases, getStored, { isReplay: !!update.expected });
  return withMergedDrawing({ ...update, changes }, target);
}

function noteLeftOut(context: ChangeContext, id: ElementId, late: Replaced) {
  const isTold = !isEmptyObject(late);
  context.noteLeftOut(id, isTold, Object.keys(late));
  if (isTold) noteEdit(context, { id, fields: [], isWork: false }, late);
}

function storeUpdate(context: ChangeContext, target: StoredElement, update: Update) {
  const { id, changes, location, isCloneUpdate, cloneId } = update;
  const since = update.expected && getSince(context, id);
  const listLeftOut = () => context.editLog.listLeftOutCells(id, context.session.userId);
  const table = mergeTableEdit(update, target.content, since, listLeftOut);
  if (table && !table.isAsSent) noteLeftOut(context, id, table.late);
  const written = { ...changes, ...table?.content };
  requireHandMade(target.elementType, written, target.content);
  const meta = isReactionUpdate(update.updateType) ? undefined : getNextVersion(target, written, update.meta);
  const content = { ...target.content, ...written };
  saveEdited(context, { ...target, content, meta: { ...target.meta, ...meta } }, target);

  const isElsewhere = !!location && location.parentId !== target.location?.parentId;
  const isWork = holdsWork(written, context.isSilent) || isElsewhere;
  const parts = [...(table ? getCellNames(table.tableEdit) : []), ...(update.touchedStrokeIds ?? [])];
  const fields = [...(context.isSilent ? [] : getContentKeys(changes)), ...parts, ...(location ? [PLACE] : [])];
  noteEdit(context, { id, fields, isWork }, { ...getReplacedWork(target, changes), ...table?.replaced });
  if (isCloneUpdate && cloneId) noteEdit(context, { id: cloneId, fields: [], isWork });
  return { ...(table ? { changes: omit(written, ['tableContent']), tableEdit: table.tableEdit } : { changes }), meta };
}

function applyUpdate(context: ChangeContext, packed: Update): EntryRelay | undefined {
  const { elements, session } = context;
  const { id, updateType, isCloneUpdate, cloneId, reactionLatest } = packed;
  const found = findWithinReach(context, id, canBeLeftOut(packed), () => findTarget(context, packed));
  if (!found) return undefined;
  const sent = withWholeTexts(packed, found);
  const target = isLateWork(found, sent) ? recall(context, id) : found;
  const update = target && !isDeleted(target) && resolveUpdate(context, target, sent);
  if (!update) return undefined;

  const told = {
    ...storeUpdate(context, target, update),
    ...{ updateType, isCloneUpdate, cloneId },
    reactionLatest: reactionLatest && { ...reactionLatest, userId: session.userId },
  };
  const relayMove = update.location && moveElement(context, id, update.location);
  const findBoardId = createAudience(elements, id);
  return (receiver) => {
    const move = relayMove?.(receiver);
    const boardId = findBoardId(receiver);
    // Who sees the element leave does not see what it becomes elsewhere.
    if (!boardId) return move && { ...move, entry: { ...move.entry, changes: {} } };
    return { entry: { id, ...move?.entry, ...told }, activity: { boardId, ...move?.activity } };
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
  const { _id: id } = findElement(context.elements, text(action.id));
  // Everybody loads the whole board for it, whatever the element is.
  requireBits(context, id, ACCESS_BITS.SAVE);
  const boardIds = getHomeBoardIds(context.elements, id);
  return toChannels(boardIds, { id, activity: { boardId: boardIds[0] } });
};
