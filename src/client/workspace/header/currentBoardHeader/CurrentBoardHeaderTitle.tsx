import { EditableTitle } from '#client/components/editableTitle/EditableTitle.tsx';
import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { renameBoard } from '#client/element/board/boardTitleActions.ts';
import { finishEditingElement, startEditingElement } from '#client/element/editing/currentlyEditingActions.ts';
import { getIsCurrentlyEditingThisElement } from '#client/element/editing/currentlyEditingSelector.ts';
import { getCurrentElementFilterQuery } from '#client/element/elementFilter/elementFilterSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { CURRENT_BOARD_HEADER_TITLE_EDITOR_KEY as editorKey } from '#common/boards/boardConstants.ts';
import { getElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isEditableSelector } from '../../workspaceSelector.ts';

export function CurrentBoardHeaderTitle() {
  const dispatch = useAppDispatch();
  const board = useAppSelector(getCurrentBoard);
  const elementId = getElementId(board) ?? '';
  const isEditable = useAppSelector(isEditableSelector);
  const isEditing = useAppSelector((state) => getIsCurrentlyEditingThisElement(state, { elementId, editorKey }));
  const filterQuery = useAppSelector(getCurrentElementFilterQuery);
  if (!board) return null;

  return (
    // A screen reader says which board has been opened.
    <div className="CurrentBoardHeaderTitle BoardTitle" aria-live={isEditing ? 'off' : 'polite'}>
      <EditableTitle
        key={elementId}
        element={board}
        elementId={elementId}
        isEditable={isEditable}
        isEditing={isEditing}
        filterQuery={filterQuery}
        selectAllOnEdit
        onStartEditing={() => dispatch(startEditingElement({ id: elementId, editorKey }))}
        onUpdate={(edit) => dispatch(renameBoard({ element: board, ...edit }))}
        onStopEditing={() => dispatch(finishEditingElement(elementId))}
      />
    </div>
  );
}
