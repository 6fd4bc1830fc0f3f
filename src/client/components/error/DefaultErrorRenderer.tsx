/*
 * The general fallback for a part of the page that failed to draw: a heading, the advice to
 * refresh, and the folded details for support. It can serve directly as the `ErrorRenderer` of an
 * `ErrorBoundary`, since all props, the region's included, are passed on to the details.
 */
import type { ReactNode } from 'react';
import { DefaultErrorFurtherDetails, type ErrorDetailsProps } from './DefaultErrorFurtherDetails.tsx';
import { ErrorRendererFrame, RefreshPageLink } from './ErrorRendererFrame.tsx';

type DefaultErrorRendererProps<Region> = ErrorDetailsProps<Region> & {
  className?: string;
  heading?: string;
  /** Follows the refresh link in the same sentence. */
  furtherMessage?: ReactNode;
};

export function DefaultErrorRenderer<Region extends object>(props: DefaultErrorRendererProps<Region>) {
  // JSX drops the line break before `furtherMessage`, so the message has to bring its own leading
  // space or punctuation.
  const { className, heading = 'Something went wrong', furtherMessage } = props;
  return (
    <ErrorRendererFrame className={className}>
      <div className="error-message">
        <h3>{heading}</h3>
        <p className="refresh-message">
          First try <RefreshPageLink />
          {furtherMessage}
        </p>
      </div>
      <DefaultErrorFurtherDetails<Region> {...props} />
    </ErrorRendererFrame>
  );
}
