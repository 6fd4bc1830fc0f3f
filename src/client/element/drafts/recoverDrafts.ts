import { attemptAsync, compact, difference, isEqual, partition } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { commentsUpdate } from '#common/comments/commentActions.ts';
import { mergeRichTexts } from '#common/documentEditor/merge/mergeRichTexts.ts';
import { getTextBases, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { splitByRoom } from '#common/drawings/drawingRoom.ts';
import { leaveOutPoints } from '#common/drawings/leaveOutPoints.ts';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import type { ElementContent, ImQVElement } from '#common/elements/elementModel.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentField, getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
import { isSameTable, mergeTables } from '#common/table/mergeTables.ts';
import { describeTableEdit } from '#common/table/tableExcerpt.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { readKeptFile, removeEndedFiles } from '../../offline/unsaved/unsavedFiles.ts';
import type { AppMiddlewareApi, AppThunk } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { SocketErrorNoticeId } from '../../utils/socket/socketConstants.ts';
import { createElements } from '../actions/elementCreateActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { addFiles } from '../attachments/addFiles.ts';
import { updateComment } from '../comment/store/commentActions.ts';
import { getLocalCommentInputText } from '../comment/store/commentsInputSelector.ts';
import { getComment } from '../comment/store/commentsSelector.ts';
import { fetchComments } from '../comment/store/commentsService.ts';
import { preCommitComment } from '../comment/store/localCommentActions.ts';
import { editedAnnotationElementSelector, saveAnnotationPaths } from '../drawing/annotation/annotationEditActions.ts';
import { replaceUnchanged } from '../drawing/drawingEditor/rebasePaths.ts';
import { createSketchesBeside, saveFramedDrawing } from '../drawing/drawingEditor/saveFramedDrawing.ts';
import { isNewSketch } from '../drawing/refusedStrokes.ts';
import { getRenderedElements } from '../selection/selectedElementsSelector.ts';
import { getElementByIdSelector, getElements } from '../selectors/elementSelector.ts';
import { updateTableElement } from '../table/tableActions.ts';
import { getTable } from '../table/tableSelector.ts';
import type { DraftKind, EditOf, TakenDraft, UnsavedEdit } from './keepDraft.ts';
import { readRefusedStrokes } from './readRefusedStrokes.ts';

type Place = AppMiddlewareApi & { boardId: string };

type DraftRules<Edit> = {
  /** Whether its author first needs a right there. The service hands words back that it refuses, but nothing else. */
  mustWait?(edit: Edit, place: Place): boolean;
  /** Whether all that it goes on from is here, as its editor knew it. */
  isUntouched(edit: Edit, place: Place): boolean;
  /** Puts it where it belongs, but not over what has been done since. */
  putBack(edit: Edit, place: Place): unknown;
};

/** Words that have no place any more are offered to their author. */
function offerWords(misplaced: AppAction, { dispatch }: Place) {
  const lostTexts = getWrittenTexts(misplaced).map(({ text }) => text);
  if (lostTexts.length > 0)
    dispatch(openErrorNotice({ errorNoticeId: SocketErrorNoticeId.LOST_TEXT, data: { lostTexts } }));
}

const getRights = ({ getState }: Place, elementId: string) => getElementPermissions(getState(), { elementId });

function placeStrokes({ target, paths, before, touchedIds }: EditOf<'drawing'>, { getState, boardId }: Place) {
  const element = target.frame
    ? getElementByIdSelector(getState(), target)
    : editedAnnotationElementSelector(getState(), { boardId, ...target });
  if (target.frame && !element) return undefined;

  const stored = target.frame ? readPaths(getDrawing(element)?.paths) : getAnnotationPaths(element, target.gridSize);
  return replaceUnchanged(stored, before, readPaths(paths), touchedIds);
}

/** The editor of a synced copy shows what its original holds. */
const getEditedElement = ({ getState }: Place, id = '') => getRenderedElements([id], getElements(getState())).first();

const holdsFields = (element: ImQVElement, before: Partial<ElementContent>) =>
  difference(getContentKeys(before), RICH_TEXT_KEYS).every((key) =>
    isEqual(getContentField(element, key) || null, before[key] || null),
  );

const holdsTexts = (element: ImQVElement, before: Partial<ElementContent>) =>
  RICH_TEXT_KEYS.every(
    (key) => !(key in before) || getEditorJsonText(getContentField(element, key)) === getEditorJsonText(before[key]),
  );

const drawing = {
  mustWait: ({ target }, place) => !(target.frame ? canWrite : canGiveFeedback)(getRights(place, place.boardId)),
  isUntouched: (edit, place) =>
    // What is drawn on the board itself may have no element yet.
    !edit.target.elementId === !getEditedElement(place, edit.target.elementId) &&
    placeStrokes(edit, place)?.ids.length === edit.touchedIds.length,
  putBack(edit, place) {
    const { target } = edit;
    // Older builds have kept every point, and drawn on where the service had no room.
    const placed = placeStrokes({ ...edit, paths: readPaths(edit.paths).map((path) => leaveOutPoints(path)) }, place);
    if (!placed) return;
    const { dispatch, boardId } = place;
    const [paths, ...others] = splitByRoom(placed.paths);
    if (target.frame) {
      dispatch(saveFramedDrawing(paths, target, placed.ids));
      dispatch(createSketchesBeside(others, target, boardId));
    } else {
      dispatch(saveAnnotationPaths(paths, { boardId, ...target }, placed.ids));
      for (const more of others) dispatch(saveAnnotationPaths(more, { boardId, gridSize: target.gridSize }));
    }
  },
} satisfies DraftRules<EditOf<'drawing'>>;

const RULES: { [Kind in DraftKind]: DraftRules<EditOf<Kind>> } = {
  drawing,
  refusedStrokes: {
    mustWait: ({ refusedStrokes: action }, place) =>
      isNewSketch(action)
        ? !canWrite(getRights(place, action.location.parentId))
        : drawing.mustWait(readRefusedStrokes(action), place),
    // Only the service knows whether their author may draw there again.
    isUntouched: () => false,
    putBack({ refusedStrokes: action }, place) {
      if (!isNewSketch(action)) return drawing.putBack(readRefusedStrokes(action), place);
      const { id, elementType, location, content } = action;
      if (!getElementByIdSelector(place.getState(), { elementId: id }))
        place.dispatch(createElements({ elements: [{ id, elementType, location, content }] }));
    },
  },
  content: {
    isUntouched({ elementId, before }, place) {
      const element = getEditedElement(place, elementId);
      return !!element && holdsFields(element, before) && holdsTexts(element, before);
    },
    putBack({ elementId: id, changes, before }, place) {
      const element = getEditedElement(place, id);
      if (!element || !holdsFields(element, before)) return offerWords(updateElement({ id, changes }), place);
      const bases = getTextBases(changes, (key) => before[key]);
      const merged = withMergedTexts(changes, bases, (key) => getContentField(element, key) ?? null);
      place.dispatch(updateElement({ id, changes: merged }));
    },
  },
  table: {
    isUntouched: ({ elementId, base }, place) =>
      !!getEditedElement(place, elementId) && isSameTable(getTable(place.getState(), elementId), base),
    putBack({ elementId: id, base, edited }, place) {
      const edit = describeTableEdit(base, edited);
      const merged = mergeTables(base, getTable(place.getState(), id), edited);
      place.dispatch(updateTableElement({ id, tableContent: merged }));
      const values = new Set(getTable(place.getState(), id).data.flatMap((row) => row.map(({ value }) => value)));
      const hasPlace = edit.tableEdit.cells.every(({ cell }) => values.has(cell.value));
      if (!hasPlace) offerWords(updateElement({ id, changes: {}, ...edit }), place);
    },
  },
  comment: {
    // An unsent comment needs a field, where it is seen.
    mustWait: ({ before }, place) =>
      !before && !!getEditedElement(place, place.boardId) && !canGiveFeedback(getRights(place, place.boardId)),
    isUntouched: ({ inputId: _id, before }, place) =>
      before ? isEqual(getComment(place.getState(), { _id })?.text, before) : !!getEditedElement(place, _id),
    // An unsent comment goes back into its field, where it stays a draft. Two of one thread become one.
    putBack({ inputId: _id, text, before }, place) {
      const { dispatch, getState } = place;
      if (before && isEqual(getComment(getState(), { _id })?.text, before)) dispatch(updateComment({ _id, text }));
      else if (before || !getEditedElement(place, _id)) offerWords(commentsUpdate({ _id, threadId: _id, text }), place);
      else {
        const typed = getLocalCommentInputText(getState(), { _id });
        dispatch(preCommitComment({ _id, text: typed ? mergeRichTexts(undefined, typed, text) : text }));
      }
    },
  },
  files: {
    mustWait: (_edit, place) => !canWrite(getRights(place, place.boardId)),
    isUntouched: () => true,
    // The files get records of their own.
    async putBack({ fileKeys, location, creationSource }, { dispatch, boardId }) {
      const files = compact(await Promise.all(fileKeys.map(readKeptFile)));
      const place = location ?? buildListLocation({ listId: boardId });
      if (files.length > 0) void dispatch(addFiles({ files, location: place, creationSource }));
    },
  },
  lostWork: {
    isUntouched: () => true,
    putBack({ lostTexts, lostFiles }, { dispatch }) {
      const errorNoticeId = lostTexts ? SocketErrorNoticeId.LOST_TEXT : ATTACHMENT_ERROR.GENERAL_ERROR;
      dispatch(openErrorNotice({ errorNoticeId, data: { lostTexts, lostFiles } }));
    },
  },
};

/** None for a kind that only a newer build knows. */
const getRules = ({ kind }: UnsavedEdit) => RULES[kind] as DraftRules<UnsavedEdit> | undefined;

/** Whoever has taken the drafts releases those that have to wait. */
const putBack =
  (drafts: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const place = { dispatch, getState, boardId };
    for (const { edit, draft } of drafts) {
      const rules = getRules(edit);
      if (!rules || rules.mustWait?.(edit, place)) continue;
      const [error] = await attemptAsync(async () => rules.putBack(edit, place));
      if (error) manuallyReportError({ errorMessage: 'Unable to bring back what was not saved', error });
      // It reaches the disk together with the edit that takes its place.
      draft.end();
    }
    void removeEndedFiles();
  };

/**
 * Each draft is tried once. Words that no longer have a place are offered to their author. Strokes and unsent comments
 * wait until the author may draw or comment here again.
 */
export const recoverDrafts =
  (drafts: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const commentIds = drafts.flatMap(({ edit }) => (edit.kind === 'comment' && edit.before ? edit.inputId : []));
    if (commentIds.length > 0) await dispatch(fetchComments({ commentIds }));
    // The strokes that belong into a sketch find it only afterwards.
    const isSketch = ({ edit }: TakenDraft) => edit.kind === 'refusedStrokes' && isNewSketch(edit.refusedStrokes);
    await dispatch(putBack(partition(drafts, isSketch).flat(), boardId));
  };

/** Leaves all others for when the service can say what has become of their elements. */
export const recoverUntouchedDrafts =
  (drafts: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  (dispatch, getState) => {
    const place = { dispatch, getState, boardId };
    const untouched = drafts.filter(({ edit }) => getRules(edit)?.isUntouched(edit, place));
    return dispatch(putBack(untouched, boardId));
  };
