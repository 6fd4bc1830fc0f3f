import { noop } from 'es-toolkit';
import { getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { mergeTables } from '#common/table/mergeTables.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { idbKeyval } from '../../utils/services/idbKeyval.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { preCommitComment } from '../comment/store/localCommentActions.ts';
import { saveAnnotationPaths } from '../drawing/annotation/annotationEditActions.ts';
import { replaceTouched } from '../drawing/drawingEditor/rebasePaths.ts';
import { saveFramedDrawing } from '../drawing/drawingEditor/saveFramedDrawing.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { updateTableElement } from '../table/tableActions.ts';
import { getTable } from '../table/tableSelector.ts';
import { unmarkDraft } from './draftMarks.ts';
import { type ContentEdit, type Draft, type DrawingEdit, getDraftKey, type TableEdit } from './keepDraft.ts';

/** Saves the strokes as their editor would have done, over those that are stored by now. */
const saveDrawing =
  ({ target, touchedIds, ...edit }: DrawingEdit, boardId: string): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), target);
    const paths = readPaths(edit.paths);
    if (!target.frame) {
      const stored = getAnnotationPaths(element, target.gridSize);
      dispatch(saveAnnotationPaths(replaceTouched(stored, paths, touchedIds), { boardId, ...target }, touchedIds));
    } else if (element) {
      const stored = readPaths(getDrawing(element)?.paths);
      dispatch(saveFramedDrawing(replaceTouched(stored, paths, touchedIds), target, touchedIds));
    }
  };

/** A draft may be days old: what has been written since then holds. */
const saveContent =
  ({ elementId, changes, before }: ContentEdit): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId });
    const isAsBefore = Object.entries(before).every(([key, value]) => getContentField(element, key) === value);
    if (element && isAsBefore) dispatch(updateElement({ id: elementId, changes }));
  };

const saveTable =
  ({ elementId: id, base, edited }: TableEdit): AppThunk =>
  (dispatch, getState) =>
    dispatch(updateTableElement({ id, tableContent: mergeTables(base, getTable(getState(), id), edited) }));

function saveDraft({ edit, boardId }: Draft) {
  if ('paths' in edit) return saveDrawing(edit, boardId);
  if ('threadId' in edit) return preCommitComment({ _id: edit.threadId, text: edit.text });
  return 'edited' in edit ? saveTable(edit) : saveContent(edit);
}

/** Brings back what was written in windows that died before they could save it. Those that are still open keep theirs. */
export const recoverDrafts =
  (ids: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch) => {
    for (const id of ids) {
      await navigator.locks.request(getDraftKey(id), { ifAvailable: true }, async (lock) => {
        if (!lock) return;
        const draft = (await idbKeyval.get(getDraftKey(id)).catch(noop)) as Draft | undefined;
        // The mark goes first: else a draft that cannot be saved would come again with every start.
        unmarkDraft(id);
        await idbKeyval.del(getDraftKey(id)).catch(noop);
        if (draft) unlessRefused(() => dispatch(saveDraft(draft)));
      });
    }
  };
