import type { ContentFields } from '#common/elements/elementModel.ts';
import { getBackground, getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { sendFeatureEvent } from '../../analytics/analyticsGateway.ts';
import { getCurrentBoard, getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';

type BackgroundChanges = ContentFields['background'];
type BackgroundUpdate = { elementId: string; backgroundChanges: BackgroundChanges; transactionId?: number };

const updateElementBoardBackground =
  ({ elementId, backgroundChanges, transactionId }: BackgroundUpdate): AppThunk =>
  (dispatch, getState) => {
    const element = getElementByIdSelector(getState(), { elementId });
    if (!element) return;
    const background = { ...getBackground(element), ...backgroundChanges };
    dispatch(updateElement({ id: elementId, changes: { background }, transactionId }));
    if (backgroundChanges?.color) sendFeatureEvent('Set board background', 'BOARD_BACKGROUND');
  };

export const updateCurrentBoardBackground =
  (backgroundChanges: BackgroundChanges): AppThunk =>
  (dispatch, getState) => {
    const elementId = getCurrentBoardId(getState());
    if (elementId) dispatch(updateElementBoardBackground({ elementId, backgroundChanges }));
  };

export const resetBoardBackgroundToDefault = (): AppThunk => (dispatch, getState) => {
  const id = getElementId(getCurrentBoard(getState()));
  if (id) dispatch(updateElement({ id, changes: { background: null } }));
};
