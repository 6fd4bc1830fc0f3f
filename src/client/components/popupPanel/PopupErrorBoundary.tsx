import type { ReactNode } from 'react';
import { getDefaultErrorDetails } from '../error/DefaultErrorFurtherDetails.tsx';
import { DefaultErrorRenderer } from '../error/DefaultErrorRenderer.tsx';
import { ErrorBoundary } from '../error/ErrorBoundary.tsx';

const PopupErrorRenderer = ({ popupId, error }: { popupId: string; error: unknown }) => (
  <DefaultErrorRenderer
    className="PopupErrorRenderer"
    heading="Something went wrong in this popup"
    getErrorDetails={() => `Popup ID: ${popupId}\n${getDefaultErrorDetails({ error })}`}
  />
);

export const PopupErrorBoundary = ({ popupId, children }: { popupId: string; children?: ReactNode }) => (
  <ErrorBoundary<{ popupId: string }>
    popupId={popupId}
    ErrorRenderer={PopupErrorRenderer}
    getErrorMessage={(error) => `Error rendering ${popupId} popup: ${String(error)}`}
    getRollbarErrorDetails={(_error, info) => ({ popupId, stack: info.componentStack })}
  >
    {children}
  </ErrorBoundary>
);
