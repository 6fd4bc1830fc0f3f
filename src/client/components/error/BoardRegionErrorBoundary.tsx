import type { ComponentProps, ErrorInfo, ReactNode } from 'react';
import type { BoardRegion } from './BoardRegionErrorRenderer.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';

type BoardRegionErrorBoundaryProps = BoardRegion & {
  regionName: string;
  ErrorRenderer: ComponentProps<typeof ErrorBoundary<BoardRegion>>['ErrorRenderer'];
  /** What else the report says of the failure. */
  getFurtherDetails?: (error: unknown) => Record<string, unknown>;
  children?: ReactNode;
};

/** The key gives every board a region of its own, so that one board's failure does not follow the user to the next. */
export const BoardRegionErrorBoundary = (props: BoardRegionErrorBoundaryProps) => (
  <ErrorBoundary<BoardRegion>
    key={props.currentBoardId}
    currentBoardId={props.currentBoardId}
    ErrorRenderer={props.ErrorRenderer}
    getErrorMessage={(error) => `Error rendering ${props.regionName}: ${String(error)}`}
    getRollbarErrorDetails={(error, info: ErrorInfo) => ({
      boardId: props.currentBoardId,
      stack: info.componentStack,
      ...props.getFurtherDetails?.(error),
    })}
  >
    {props.children}
  </ErrorBoundary>
);
