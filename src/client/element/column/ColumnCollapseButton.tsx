import type { MouseEvent } from 'react';
import { Button } from '../../components/buttons/Button.tsx';
import { IconLight } from '../../components/icons/Icon.tsx';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { setColumnCollapsed } from './columnActions.ts';

type ColumnCollapseButtonProps = { elementId: string; isCollapsed: boolean; isEditable: boolean };

export function ColumnCollapseButton({ elementId, isCollapsed, isEditable }: ColumnCollapseButtonProps) {
  const dispatch = useAppDispatch();

  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    dispatch(setColumnCollapsed({ id: elementId, collapsed: !isCollapsed, sync: isEditable }));
  }

  return (
    <Button
      className="ColumnCollapseButton"
      aria-label={isCollapsed ? 'Expand column' : 'Collapse column'}
      aria-expanded={!isCollapsed}
      onClick={handleClick}
    >
      <IconLight name="column-collapse" />
    </Button>
  );
}
