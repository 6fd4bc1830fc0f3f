import { compact, difference, isEqual } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { commentsUpdate } from '#common/comments/commentActions.ts';
import { mergeRichTexts } from '#common/documentEditor/merge/mergeRichTexts.ts';
import { getTextBases, withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import { getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { RICH_TEXT_KEYS } from '#common/elements/elementConstants.ts';
import type { ContentKey } from '#common/elements/elementModel.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getContentField, getContentKeys } from '#common/elements/utils/elementPropertyUtils.ts';
import { getWrittenTexts } from '#common/elements/writtenTexts.ts';
import { ATTACHMENT_ERROR } from '#common/error/errorConstants.ts';
import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
import { mergeTables } from '#common/table/mergeTables.ts';
import { describeTableEdit } from '#common/table/tableExcerpt.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import { openErrorNotice } from '../../components/error/errorNoticeActions.ts';
import { readKeptFile, removeEndedFiles } from '../../offline/unsaved/unsavedFiles.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { SocketErrorNoticeId } from '../../utils/socket/socketConstants.ts';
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
  TableEdit,
  TakenDraft,
  UnsavedEdit,
} from './keepDraft.ts';
import { readRefusedStrokes } from './readRefusedStrokes.ts';

const isLostWork = (edit: UnsavedEdit): edit is LostWork => 'lostTexts' in edit || 'lostFiles' in edit;

/** Puts a draft where it belongs, but not over what has been done since. Answers an edit whose words found no place. */
type Recovery = AppThunk<AppAction | undefined>;

const recoverDrawing =
  ({ target, paths, before, touchedIds }: DrawingEdit, boardId: string): Recovery =>
  (dispatch, getState) => {
    const element = target.frame
      ? getElementByIdSelector(getState(), target)
      : editedAnnotationElementSelector(getState(), { boardId, ...target });
    if (target.frame && !element) return undefined;

    const stored = target.frame ? readPaths(getDrawing(element)?.paths) : getAnnotationPaths(element, target.gridSize);
    const recovered = replaceUnchanged(stored, before, readPaths(paths), touchedIds);
    if (!recovered) return undefined;
    dispatch(
      target.frame
        ? saveFramedDrawing(recovered.paths, target, recovered.ids)
        : saveAnnotationPaths(recovered.paths, { boardId, ...target }, recovered.ids),
    );
  };

const recoverContent =
  ({ elementId: id, changes, before }: ContentEdit): Recovery =>
  (dispatch, getState) => {
    // The editor of a synced copy shows what its original holds.
    const [element] = getRenderedElements([id], getElements(getState()));
    const getStored = (key: ContentKey) => getContentField(element, key) ?? null;
    const merged = withMergedTexts(
      changes,
      getTextBases(changes, (key) => before[key]),
      getStored,
    );
    const isAsBefore = difference(getContentKeys(before), RICH_TEXT_KEYS).every((key) =>
      isEqual(getStored(key) || null, before[key] || null),
    );
    if (!element || !isAsBefore) return updateElement({ id, changes });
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

/**
 * Each draft is tried once. Words that no longer have a place are offered to their author. Strokes and unsent comments
 * wait until the author may draw or comment here again.
 */
export const recoverDrafts =
  (taken: TakenDraft[], boardId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const drafts = taken.map(({ edit, draft }) => ({
      edit: 'refusedStrokes' in edit ? readRefusedStrokes(edit.refusedStrokes) : edit,
      draft,
    }));
    const commentIds = drafts.flatMap(({ edit }) => ('inputId' in edit && edit.before ? edit.inputId : []));
    if (commentIds.length > 0) await dispatch(fetchComments({ commentIds }));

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
