import { getCreator } from '#common/elements/utils/elementPropertyUtils.ts';
import { isTemplatePublicParentBoard } from '#common/templates/templateUtil.ts';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardRoot } from '../../element/board/boardSelector.ts';
import { getIsAnnotationModeEnabled } from '../../element/drawing/annotation/annotationSelector.ts';
import { getCurrentBoardChildIds } from '../../element/selectors/currentBoardSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getIsPresentationMode } from '../presentation/presentationSelector.ts';
import { isEditableSelector } from '../workspaceSelector.ts';

const BoardTemplatePickerContainer = lazyView(
  () => import('./BoardTemplatePickerContainer.tsx'),
  'BoardTemplatePickerContainer',
);

function hasPicker(state: RootState) {
  const board = getCurrentBoard(state);
  if (getCurrentBoardChildIds(state)?.length && !isTemplatePublicParentBoard(board)) return false;
  return (
    getCreator(board) === getCurrentUserId(state) &&
    isEditableSelector(state) &&
    !isCurrentBoardRoot(state) &&
    !getIsPresentationMode(state) &&
    !getIsAnnotationModeEnabled(state)
  );
}

/** Offers templates to the maker of a board while it is empty, and not in the way of a drawing. */
export const LoadableBoardTemplatePicker = ({ boardId }: { boardId: string }) =>
  useAppSelector(hasPicker) && <BoardTemplatePickerContainer key={boardId} boardId={boardId} />;
