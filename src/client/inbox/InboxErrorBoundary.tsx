import type { ErrorInfo, ReactNode } from 'react';
import { type BoardRegion, BoardRegionErrorRenderer } from '../components/error/BoardRegionErrorRenderer.tsx';
import { ErrorBoundary } from '../components/error/ErrorBoundary.tsx';

const getErrorMessage = (error: unknown) => `Error rendering inbox: ${String(error)}`;

const getRollbarErrorDetails = (_error: unknown, info: ErrorInfo, { currentBoardId }: BoardRegion) => ({
  boardId: currentBoardId,
  stack: info.componentStack,
});

const InboxErrorRenderer = (props: BoardRegion & { error?: unknown }) => (
  <BoardRegionErrorRenderer
    {...props}
    className="InboxErrorRenderer"
    heading="Something went wrong in Unsorted Notes"
    regionName="inbox"
  />
);

/** Keyed, so that every board gets a new inbox and one board's failure does not follow the user to the next. */
export const InboxErrorBoundary = ({ currentBoardId, children }: BoardRegion & { children?: ReactNode }) => (
  <ErrorBoundary<BoardRegion>
    key={currentBoardId}
    currentBoardId={currentBoardId}
    ErrorRenderer={InboxErrorRenderer}
    getErrorMessage={getErrorMessage}
    getRollbarErrorDetails={getRollbarErrorDetails}
  >
    {children}
  </ErrorBoundary>
);
