import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { useBooleanRatchet } from '../../utils/react/useBooleanRatchet.ts';
import { createElementBelow } from '../actions/elementNeighbourActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { CardCloneSection } from '../clone/cloneInstances/CardCloneSection.tsx';
import { useLiveCloneText } from '../clone/useLiveCloneText.ts';
import { getMainEditor } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../resizing/ElementResizeHandle.tsx';
import { Card, type CardTextHandlers } from './Card.tsx';
import { CardFeatureSuggestions } from './CardFeatureSuggestions.tsx';
import { useCardResizing } from './useCardResizing.ts';

export function CardContainer(props: ElementContainerProps) {
  const { elementId, element, currentBoardId, isEditable, startEditing } = props;
  const dispatch = useAppDispatch();
  const { tempSize, handleProps } = useCardResizing(props);
  const liveText = useLiveCloneText(props);
  const mayBeAsked = isEditable && !props.isEditing && (props.isFreshCopy || props.isSingleSelected);
  const hasBeenAsked = useBooleanRatchet(mayBeAsked);

  const textHandlers: CardTextHandlers = {
    noteId: elementId,
    startEditing: (start) => startEditing({ ...start, ...getMainEditor({ element }) }),
    saveContent(textContent, transactionId) {
      dispatch(updateElement({ id: elementId, changes: { textContent }, transactionId }));
    },
    onEmptyBackspace: () => dispatch(moveElementsToTrash({ currentBoardId, elementIds: [elementId] })),
    onCommandEnter: () => dispatch(createElementBelow({ elementId, creationSource: ElementCreationSource.CMD_ENTER })),
  };

  return (
    <>
      <Card {...props} textHandlers={textHandlers} tempSize={tempSize} liveText={liveText}>
        {shouldShowResizeHandle(props) && <ElementResizeHandle {...handleProps} />}
      </Card>
      <CardCloneSection {...props} />
      {hasBeenAsked && <CardFeatureSuggestions {...props} isDue={mayBeAsked} />}
    </>
  );
}
