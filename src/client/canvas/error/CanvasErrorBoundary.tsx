import type { ErrorInfo, ReactNode } from 'react';
import { prop } from '#common/utils/immutableHelper.ts';
import { ErrorBoundary } from '../../components/error/ErrorBoundary.tsx';
import { CanvasErrorRenderer, type CanvasRegion } from './CanvasErrorRenderer.tsx';

const getErrorMessage = (error: unknown) => `Error rendering canvas: ${String(error)}`;

/** Browsers name these fields differently, and some have none. */
const readEither = (error: unknown, key: string, otherKey: string) =>
  prop(key, error) ?? prop(otherKey, error) ?? 'unknown';

const getRollbarErrorDetails = (error: unknown, info: ErrorInfo, { currentBoardId }: CanvasRegion) => ({
  boardId: currentBoardId,
  stack: info.componentStack,
  filename: readEither(error, 'sourceURL', 'fileName'),
  line: readEither(error, 'line', 'lineNumber'),
  column: readEither(error, 'column', 'columnNumber'),
});

/** Keyed, so that one board's failure does not follow the user to the next. */
export const CanvasErrorBoundary = ({ currentBoardId, children }: CanvasRegion & { children?: ReactNode }) => (
  <ErrorBoundary<CanvasRegion>
    key={currentBoardId}
    currentBoardId={currentBoardId}
    ErrorRenderer={CanvasErrorRenderer}
    getErrorMessage={getErrorMessage}
    getRollbarErrorDetails={getRollbarErrorDetails}
  >
    {children}
  </ErrorBoundary>
);
