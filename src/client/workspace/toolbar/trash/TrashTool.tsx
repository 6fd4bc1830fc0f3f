import { useRef } from 'react';
import { Icon } from '../../../components/icons/Icon.tsx';
import { useElementDropTarget } from '../../../element/dnd/useElementDropTarget.ts';
import { ToolbarTool } from '../components/ToolbarTool.tsx';
import { trashDropTarget } from './trashDropTarget.ts';

export function TrashTool({ currentBoardId }: { currentBoardId: string }) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const { isHovered } = useElementDropTarget(trashDropTarget, { currentBoardId }, nodeRef);

  return (
    <div ref={nodeRef} className="TrashTool toolbar-trash">
      <ToolbarTool name="Trash" tooltipText="Drag things here to delete them" isOpen={isHovered}>
        <Icon name={isHovered ? 'toolbar-trash' : 'toolbar-trash-empty'} />
      </ToolbarTool>
    </div>
  );
}
