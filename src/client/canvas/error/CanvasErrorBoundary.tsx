import type { ErrorInfo, ReactNode } from 'react';
import { prop } from '#common/utils/immutableHelper.ts';
import { type BoardRegion, BoardRegionErrorRenderer } from '../../components/error/BoardRegionErrorRenderer.tsx';
import { ErrorBoundary } from '../../components/error/ErrorBoundary.tsx';

const getErrorMessage = (error: unknown) => `Error rendering canvas: ${String(error)}`;

/** Browsers name these fields differently, and some have none. */
const readEither = (error: unknown, key: string, otherKey: string) =>
  prop(key, error) ?? prop(otherKey, error) ?? 'unknown';

const getRollbarErrorDetails = (error: unknown, info: ErrorInfo, { currentBoardId }: BoardRegion) => ({
  boardId: currentBoardId,
  stack: info.componentStack,
  filename: readEither(error, 'sourceURL', 'fileName'),
  line: readEither(error, 'line', 'lineNumber'),
  column: readEither(error, 'column', 'columnNumber'),
});

const CanvasErrorRenderer = (props: BoardRegion & { error?: unknown }) => (
  <BoardRegionErrorRenderer
    {...props}
    className="CanvasErrorRenderer"
    heading="Something went wrong on the canvas"
    regionName="canvas"
  />
);

/** Keyed, so that one board's failure does not follow the user to the next. */
export const CanvasErrorBoundary = ({ currentBoardId, children }: BoardRegion & { children?: ReactNode }) => (
  <ErrorBoundary<BoardRegion>
    key={currentBoardId}
    currentBoardId={currentBoardId}
    ErrorRenderer={CanvasErrorRenderer}
    getErrorMessage={getErrorMessage}
    getRollbarErrorDetails={getRollbarErrorDetails}
  >
    {children}
  </ErrorBoundary>
);
