import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { TABLE_EDITOR_KEYS } from '#common/table/tableConstants.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { createElementBelow } from '../actions/elementNeighbourActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { finishEditingElement } from '../editing/currentlyEditingActions.ts';
import { getSpecificEditorId } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { deselectAllElements } from '../selection/selectionActions.ts';
import { TitleTiptapEditor } from '../titleEditor/TitleTiptapEditor.tsx';
import type { TitleLeaveKey } from '../titleEditor/titleLeaveContext.ts';
import { selectCells } from './tableActions.ts';

const editorKey = TABLE_EDITOR_KEYS.TITLE;

export function TableTitleEditor(props: ElementViewProps & Partial<ElementContainerProps>) {
  const { elementId: id, element, isEditable = false } = props;
  const dispatch = useAppDispatch();

  const jumpToFirstCell = () => dispatch(selectCells(id, [[0, 0, 0, 0]]));

  function leave(key: TitleLeaveKey) {
    if (key === 'Enter') {
      dispatch(finishEditingElement(id));
      dispatch(deselectAllElements());
    } else if (key !== 'Shift-Tab') jumpToFirstCell();
  }

  function hideTitle() {
    dispatch(updateElement({ id, changes: { showTitle: false } }));
    jumpToFirstCell();
  }

  return (
    <div className="TableTitle">
      <TitleTiptapEditor
        elementId={id}
        title={getTitle(element)}
        placeholder="New Table"
        searchQuery={props.filterQuery}
        isEditable={isEditable}
        isEditing={props.currentEditorKey === editorKey}
        isSingleSelected={!!props.isSingleSelected}
        startEditing={(start) =>
          props.startEditing?.({ ...start, editorKey, editorId: getSpecificEditorId(id, editorKey) })
        }
        onUpdateTitle={(title, transactionId) => dispatch(updateElement({ id, changes: { title }, transactionId }))}
        onEmptyBackspace={hideTitle}
        onLeave={leave}
        onCommandEnter={() =>
          dispatch(createElementBelow({ elementId: id, creationSource: ElementCreationSource.CMD_ENTER }))
        }
      />
    </div>
  );
}
