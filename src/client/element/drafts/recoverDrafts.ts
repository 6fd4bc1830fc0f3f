import { compact, difference, isEqual, partition } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { commentsUpdate } from '#common/comments/commentActions.ts';
import { mergeRichTexts } from '#common/documentEditor/merge/mergeRichTexts.ts';
import { getTextBases, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import type { ElementCreateAction } from '#common/elements/elementActionTypes.ts';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import type { ContentKey, ImQVElement } from '#common/elements/elementModel.ts';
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
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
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
import { saveFramedDrawing } from '../drawing/drawingEditor/saveFramedDrawing.ts';
import { isNewSketch } from '../drawing/refusedStrokes.ts';
import { getRenderedElements } from '../selection/selectedElementsSelector.ts';
import { getElementByIdSelector, getElements } from '../selectors/elementSelector.ts';
import { updateTableElement } from '../table/tableActions.ts';
import { getTable } from '../table/tableSelector.ts';
import type {
  CommentEdit,
  ContentEdit,
  DrawingEdit,
  FilesEdit,
  LostWork,
  RefusedDrawing,
  TableEdit,
  TakenDraft,
  UnsavedEdit,
} from './keepDraft.ts';
import { readRefusedStrokes } from './readRefusedStrokes.ts';

const isLostWork = (edit: UnsavedEdit): edit is LostWork => 'lostTexts' in edit || 'lostFiles' in edit;

/** Puts a draft where it belongs, but not over what has been done since. Answers an edit whose words found no place. */
type Recovery = AppThunk<AppAction | undefined>;

function placeStrokes({ target, paths, before, touchedIds }: DrawingEdit, boardId: string, state: RootState) {
  const element = target.frame
    ? getElementByIdSelector(state, target)
    : editedAnnotationElementSelector(state, { boardId, ...target });
  if (target.frame && !element) return undefined;

  const stored = target.frame ? readPaths(getDrawing(element)?.paths) : getAnnotationPaths(element, target.gridSize);
  return replaceUnchanged(stored, before, readPaths(paths), touchedIds);
}

const recoverDrawing =
  (edit: DrawingEdit, boardId: string): Recovery =>
  (dispatch, getState) => {
    const { target } = edit;
    const recovered = placeStrokes(edit, boardId, getState());
    if (!recovered) return undefined;
    dispatch(
      target.frame
        ? saveFramedDrawing(recovered.paths, target, recovered.ids)
        : saveAnnotationPaths(recovered.paths, { boardId, ...target }, recovered.ids),
    );
  };

/** The editor of a synced copy shows what its original holds. */
const getEditedElement = (state: RootState, id: string) => getRenderedElements([id], getElements(state)).first();

const holdsFields = (element: ImQVElement, before: ContentEdit['before'], keys: readonly ContentKey[]) =>
  keys.every((key) => isEqual(getContentField(element, key) || null, before[key] || null));

const holdsTexts = (element: ImQVElement, before: ContentEdit['before']) =>
  RICH_TEXT_KEYS.every(
    (key) => !(key in before) || getEditorJsonText(getContentField(element, key)) === getEditorJsonText(before[key]),
  );

const getPlainKeys = ({ before }: ContentEdit) => difference(getContentKeys(before), RICH_TEXT_KEYS);

const recoverContent =
  (edit: ContentEdit): Recovery =>
  (dispatch, getState) => {
    const { elementId: id, changes, before } = edit;
    const element = getEditedElement(getState(), id);
    if (!element || !holdsFields(element, before, getPlainKeys(edit))) return updateElement({ id, changes });
    const merged = withMergedTexts(
      changes,
      getTextBases(changes, (key) => before[key]),
      (key) => getContentField(element, key) ?? null,
    );
    dispatch(updateElement({ id, changes: merged }));
  };

const recoverTable =
  ({ elementId: id, base, edited }: TableEdit): Recovery =>
  (dispatch, getState) => {
    const edit = describeTableEdit(base, edited);
    const merged = mergeTables(base, getTable(getState(), id), edited);
    dispatch(updateTableElement({ id, tableContent: merged }));
    const values = new Set(getTable(getState(), id).data.flatMap((row) => row.map(({ value }) => value)));
    const hasPlace = edit.tableEdit.cells.every(({ cell }) => values.has(cell.value));
    return hasPlace ? undefined : updateElement({ id, changes: {}, ...edit });
  };

/** An unsent comment goes back into its field, where it stays a draft. Two of one thread become one. */
const recoverComment =
  ({ inputId: _id, text, before }: CommentEdit): Recovery =>
  (dispatch, getState) => {
    const comment = getComment(getState(), { _id });
    if (before && isEqual(comment?.text, before)) dispatch(updateComment({ _id, text }));
    else if (before || !getElementByIdSelector(getState(), { elementId: _id }))
      return commentsUpdate({ _id, threadId: _id, text });
    else {
      const typed = getLocalCommentInputText(getState(), { _id });
      dispatch(preCommitComment({ _id, text: typed ? mergeRichTexts(undefined, typed, text) : text }));
    }
  };

/** The service hands words back that it refuses, but no strokes. And an unsent comment needs a field, where it is seen. */
function mustWait(edit: UnsavedEdit, state: RootState, elementId: string) {
  const permissions = getElementPermissions(state, { elementId });
  const isGone = !getElementByIdSelector(state, { elementId });
  if ('fileKeys' in edit) return !canWrite(permissions);
  if ('inputId' in edit) return !edit.before && !isGone && !canGiveFeedback(permissions);
  return 'paths' in edit && !(edit.target.frame ? canWrite : canGiveFeedback)(permissions);
}

/** Whether all that the draft goes on from is here, as its editor knew it. */
function isUntouched(edit: UnsavedEdit, boardId: string, state: RootState) {
  if ('fileKeys' in edit || isLostWork(edit)) return true;
  // Only the service knows whether their author may draw there again.
  if ('refusedStrokes' in edit) return false;
  if ('inputId' in edit && edit.before) return isEqual(getComment(state, { _id: edit.inputId })?.text, edit.before);

  const elementId = 'paths' in edit ? edit.target.elementId : 'inputId' in edit ? edit.inputId : edit.elementId;
  const element = elementId && getEditedElement(state, elementId);
  // What is drawn on the board itself may have no element yet.
  if ('paths' in edit)
    return !elementId === !element && placeStrokes(edit, boardId, state)?.ids.length === edit.touchedIds.length;
  if (!element || 'inputId' in edit) return !!element;
  if ('edited' in edit) return isSameTable(getTable(state, edit.elementId), edit.base);
  return holdsFields(element, edit.before, getPlainKeys(edit)) && holdsTexts(element, edit.before);
}

/** Adds files for which there was no element yet. They get records of their own. */
const recoverFiles =
  ({ fileKeys, location, creationSource }: FilesEdit, boardId: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const files = compact(await Promise.all(fileKeys.map(readKeptFile)));
    const place = location ?? buildListLocation({ listId: boardId });
    if (files.length > 0) void dispatch(addFiles({ files, location: place, creationSource }));
  };

function recover(edit: DrawingEdit | CommentEdit | TableEdit | ContentEdit, boardId: string) {
  if ('paths' in edit) return recoverDrawing(edit, boardId);
  if ('inputId' in edit) return recoverComment(edit);
  return 'edited' in edit ? recoverTable(edit) : recoverContent(edit);
}

type RefusedSketch = TakenDraft<RefusedDrawing & { refusedStrokes: ElementCreateAction }>;

const isRefusedSketch = (taken: TakenDraft): taken is RefusedSketch =>
  'refusedStrokes' in taken.edit && isNewSketch(taken.edit.refusedStrokes);

const recoverSketch =
  ({ edit, draft }: RefusedSketch): AppThunk =>
  (dispatch, getState) => {
    const { id, elementType, location, content } = edit.refusedStrokes;
    if (!canWrite(getElementPermissions(getState(), { elementId: location.parentId }))) return;
    draft.end();
    if (!getElementByIdSelector(getState(), { elementId: id }))
      dispatch(createElements({ elements: [{ id, elementType, location, content }] }));
  };

const putBack =
  (taken: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const drafts = taken.map(({ edit, draft }) => ({
      edit: 'refusedStrokes' in edit ? readRefusedStrokes(edit.refusedStrokes) : edit,
      draft,
    }));

    for (const { edit, draft } of drafts) {
      if (!('fileKeys' in edit) || mustWait(edit, getState(), boardId)) continue;
      await dispatch(recoverFiles(edit, boardId));
      draft.end();
      void removeEndedFiles();
    }

    const lostWork = drafts.map(({ edit, draft }): LostWork => {
      if ('fileKeys' in edit || mustWait(edit, getState(), boardId)) {
        draft.release();
        return {};
      }
      // The draft ends together with the edit that takes its place: both reach the disk at once.
      draft.end();
      if (isLostWork(edit)) return edit;
      try {
        const misplaced = dispatch(recover(edit, boardId));
        return { lostTexts: misplaced && getWrittenTexts(misplaced).map(({ text }) => text) };
      } catch (error) {
        manuallyReportError({ errorMessage: 'Unable to bring back what was not saved', error });
        return {};
      }
    });
    const lostTexts = lostWork.flatMap((work) => work.lostTexts ?? []);
    const lostFiles = lostWork.flatMap((work) => work.lostFiles ?? []);
    if (lostTexts.length > 0)
      dispatch(openErrorNotice({ errorNoticeId: SocketErrorNoticeId.LOST_TEXT, data: { lostTexts } }));
    if (lostFiles.length > 0)
      dispatch(openErrorNotice({ errorNoticeId: ATTACHMENT_ERROR.GENERAL_ERROR, data: { lostFiles } }));
  };

/**
 * Each draft is tried once. Words that no longer have a place are offered to their author. Strokes and unsent comments
 * wait until the author may draw or comment here again.
 */
export const recoverDrafts =
  (drafts: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const commentIds = drafts.flatMap(({ edit }) => ('inputId' in edit && edit.before ? edit.inputId : []));
    if (commentIds.length > 0) await dispatch(fetchComments({ commentIds }));
    // The strokes that belong into a sketch find it only afterwards.
    const [sketches, others] = partition(drafts, isRefusedSketch);
    for (const sketch of sketches) dispatch(recoverSketch(sketch));
    await dispatch(putBack(others, boardId));
  };

/** Leaves all others for when the service can say what has become of their elements. */
export const recoverUntouchedDrafts =
  (drafts: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const untouched = drafts.filter(({ edit }) => isUntouched(edit, boardId, getState()));
    await dispatch(putBack(untouched, boardId));
  };
