import type { MouseEvent } from 'react';
import { Button } from '../../components/buttons/Button.tsx';
import { saveWritingApart } from '../../components/documentEditor/store/activeEditorActions.ts';
import { IconLight } from '../../components/icons/Icon.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { keepToItself } from '../../utils/react/controlEvents.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { setColumnCollapsed } from './columnActions.ts';

type ColumnCollapseButtonProps = { elementId: string; isCollapsed: boolean; isEditable: boolean };

export function ColumnCollapseButton({ elementId, isCollapsed, isEditable }: ColumnCollapseButtonProps) {
  const dispatch = useAppDispatch();
  const isWriting = useAppSelector(isCurrentlyEditing);

  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    // Saved after the folding, what was written in the column would be undone first, and out of sight.
    dispatch(saveWritingApart());
    dispatch(setColumnCollapsed({ id: elementId, collapsed: !isCollapsed, sync: isEditable }));
  }

  return (
    <Button
      className="ColumnCollapseButton"
      aria-label={isCollapsed ? 'Expand column' : 'Collapse column'}
      aria-expanded={!isCollapsed}
      onMouseDown={isWriting ? keepToItself : undefined}
      onClick={handleClick}
    >
      <IconLight name="column-collapse" />
    </Button>
  );
}
