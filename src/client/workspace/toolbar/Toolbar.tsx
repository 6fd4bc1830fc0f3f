import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentBoardPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { ToolbarErrorBoundary } from './components/ToolbarErrorBoundary.tsx';
import { DesktopToolbar } from './DesktopToolbar.tsx';

export function Toolbar({ currentBoardId }: { currentBoardId: string }) {
  const permissions = useAppSelector(getCurrentBoardPermissions);
  // No tool is for a reader, who gets the room instead.
  if (!canWrite(permissions) && !canGiveFeedback(permissions)) return null;

  return (
    <ToolbarErrorBoundary currentBoardId={currentBoardId}>
      <DesktopToolbar currentBoardId={currentBoardId} />
    </ToolbarErrorBoundary>
  );
}
