/*
 * Wraps a panel's children in an error boundary whose report and fallback both name the panel. The
 * two share `getErrorDetails`, so their texts agree.
 */
import type { ReactNode } from 'react';
import { getDefaultErrorDetails } from '../error/DefaultErrorFurtherDetails.tsx';
import { DefaultErrorRenderer } from '../error/DefaultErrorRenderer.tsx';
import { ErrorBoundary } from '../error/ErrorBoundary.tsx';

type Panel = { className?: string };

/**
 * The class name tells which popup failed: "small" gives the line "Popup: small", followed by the
 * default details. Without a class the name stays blank.
 */
const getErrorDetails = ({ className = '', error }: Panel & { error: unknown }) =>
  `Popup: ${className}\n${getDefaultErrorDetails({ error })}`;

const FloatingPanelErrorRenderer = (props: Panel & { error: unknown }) => (
  <DefaultErrorRenderer
    className="FloatingPanelErrorRenderer"
    furtherMessage=" or opening and closing the popup."
    getErrorDetails={() => getErrorDetails(props)}
  />
);

export const FloatingPanelErrorBoundary = ({ className, children }: Panel & { children?: ReactNode }) => (
  <ErrorBoundary<Panel>
    className={className}
    ErrorRenderer={FloatingPanelErrorRenderer}
    getErrorMessage={(error) => getErrorDetails({ className, error })}
  >
    {children}
  </ErrorBoundary>
);
