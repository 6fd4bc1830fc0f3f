import type { MouseEvent } from 'react';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isInDocumentModeList } from '#common/inList/inListUtils.ts';
import { EditableTitle } from '../../components/editableTitle/EditableTitle.tsx';
import { getIsTouchSelector } from '../../platform/platformSelector.ts';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { BoardActivityIndicator } from '../activity/BoardActivityIndicator.tsx';
import { getMainEditor } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { Board } from './Board.tsx';
import { BoardDropTarget } from './BoardDropTarget.tsx';
import { renameBoard } from './boardTitleActions.ts';

function BoardTitle(props: ElementContainerProps) {
  const { elementId, element, isEditable, isEditing, filterQuery } = props;
  const dispatch = useAppDispatch();
  const isTouch = useAppSelector(getIsTouchSelector);

  function startEditing() {
    props.selectThisElement();
    props.startEditing(getMainEditor({ element }));
  }

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div className="board-title" {...handlers}>
      <EditableTitle
        {...{ elementId, element, isEditable, isEditing, filterQuery }}
        isSelected={props.isSingleSelected}
        selectAllOnEdit
        // A tap on the name is mostly meant for the board.
        selectFirst={isTouch}
        onStartEditing={startEditing}
        onStopEditing={props.stopEditing}
        onUpdate={(edit) => dispatch(renameBoard({ element, ...edit }))}
      />
    </div>
  );
}

/** An alias passes its rendered record: the title is then the alias's own, everything else the linked board's. */
export function BoardContainer(props: ElementContainerProps) {
  const { elementId, element, elementEvents, inList } = props;
  const dispatch = useAppDispatch();
  const boardId = getLinkedElementId(element) ?? elementId;

  function onDoubleClick(event: MouseEvent) {
    dispatch(navigateToBoard({ boardId, newTab: hasCommandModifier(event) }));
    elementEvents.onDoubleClick(event);
  }

  function onClick(event: MouseEvent) {
    if (!isInDocumentModeList(inList)) return elementEvents.onClick(event);
    event.stopPropagation();
    dispatch(navigateToBoard({ boardId }));
  }

  return (
    <BoardDropTarget element={element}>
      <Board
        {...props}
        elementEvents={{ ...elementEvents, onClick, onDoubleClick }}
        titleElement={<BoardTitle {...props} />}
        tagElement={<BoardActivityIndicator elementId={elementId} element={element} />}
      />
    </BoardDropTarget>
  );
}
