import { noop } from 'es-toolkit';
import { getAnnotationPaths } from '#common/drawings/annotations/annotationContent.ts';
import { getDrawing, readPaths } from '#common/drawings/drawingModel.ts';
import type { AppThunk } from '../../../store/storeTypes.ts';
import { idbKeyval } from '../../../utils/services/idbKeyval.ts';
import { unlessRefused } from '../../actions/RefusedEditError.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { saveAnnotationPaths } from '../annotation/annotationEditActions.ts';
import { replaceTouched } from '../drawingEditor/rebasePaths.ts';
import { saveFramedDrawing } from '../drawingEditor/saveFramedDrawing.ts';
import { unmarkDraft } from './drawingDraftMarks.ts';
import { type DrawingDraft, getDraftKey } from './keepDraft.ts';

/** Saves the strokes as their editor would have done, over those that are stored by now. */
const saveDraft =
  ({ boardId, target, touchedIds, ...draft }: DrawingDraft): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), target);
    const paths = readPaths(draft.paths);
    if (!target.frame) {
      const stored = getAnnotationPaths(element, target.gridSize);
      dispatch(saveAnnotationPaths(replaceTouched(stored, paths, touchedIds), { boardId, ...target }, touchedIds));
    } else if (element) {
      const stored = readPaths(getDrawing(element)?.paths);
      dispatch(saveFramedDrawing(replaceTouched(stored, paths, touchedIds), target, touchedIds));
    }
  };

/** Brings back what was drawn in windows that died before they could save it. Those that are still open keep theirs. */
export const recoverDrawings =
  (ids: readonly string[]): AppThunk<Promise<void>> =>
  async (dispatch) => {
    for (const id of ids) {
      await navigator.locks.request(getDraftKey(id), { ifAvailable: true }, async (lock) => {
        if (!lock) return;
        const draft = (await idbKeyval.get(getDraftKey(id)).catch(noop)) as DrawingDraft | undefined;
        // The mark goes first: else a draft that cannot be saved would come again with every start.
        unmarkDraft(id);
        await idbKeyval.del(getDraftKey(id)).catch(noop);
        if (draft) unlessRefused(() => dispatch(saveDraft(draft)));
      });
    }
  };
