import { ToolbarErrorBoundary } from './components/ToolbarErrorBoundary.tsx';
import { DesktopToolbar } from './DesktopToolbar.tsx';

export const Toolbar = ({ currentBoardId }: { currentBoardId: string }) => (
  <ToolbarErrorBoundary currentBoardId={currentBoardId}>
    <DesktopToolbar currentBoardId={currentBoardId} />
  </ToolbarErrorBoundary>
);
