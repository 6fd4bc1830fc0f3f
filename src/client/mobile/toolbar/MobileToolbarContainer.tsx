import { ToastRenderer } from '../../structural/toast/ToastRenderer.tsx';
import { ToolbarErrorBoundary } from '../../workspace/toolbar/components/ToolbarErrorBoundary.tsx';
import { MobileEditingManager } from '../boardsPage/editing/MobileEditingManager.tsx';
import { MobileToolbar } from './MobileToolbar.tsx';

export const MobileToolbarContainer = ({ currentBoardId }: { currentBoardId: string }) => (
  <div className="MobileToolbarContainer">
    <ToolbarErrorBoundary currentBoardId={currentBoardId}>
      <MobileToolbar currentBoardId={currentBoardId} />
    </ToolbarErrorBoundary>
    <MobileEditingManager />
    <ToastRenderer />
  </div>
);
