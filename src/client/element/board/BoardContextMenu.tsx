import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { ContextMenu } from '../../components/contextMenu/ContextMenu.tsx';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { createShortcut } from '../alias/aliasActions.ts';

type BoardContextMenuProps = { elementId: string; boardId: string; position: Point; onClose: () => void };

export function BoardContextMenu({ elementId, boardId, ...props }: BoardContextMenuProps) {
  const dispatch = useAppDispatch();
  const items = [
    { label: 'Open in new tab', onSelect: () => dispatch(navigateToBoard({ boardId, newTab: true })) },
    { label: 'Create shortcut', onSelect: () => dispatch(createShortcut(elementId)) },
  ];
  return <ContextMenu {...props} items={items} />;
}
