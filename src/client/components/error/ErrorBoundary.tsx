import { Component, type ComponentType, type ErrorInfo, type ReactNode } from 'react';
import { manuallyReportError } from '../../analytics/errorReporting.ts';

/** `Region` is what a boundary knows about its region, such as an id; the fallback and the report get it too. */
type ErrorBoundaryProps<Region> = Region & {
  ErrorRenderer: ComponentType<NoInfer<Region> & { error: unknown }>;
  getErrorMessage?: (error: unknown, info: ErrorInfo, props: NoInfer<Region>) => string;
  getRollbarErrorDetails?: (error: unknown, info: ErrorInfo, props: NoInfer<Region>) => Record<string, unknown>;
  doNotReport?: boolean;
  /** Asked once for each failure that would be reported. */
  shouldReport?: (error: unknown, props: NoInfer<Region>) => boolean;
  children?: ReactNode;
};

// The flag stands apart from the error because null can be thrown too.
type State = { hasFailed: boolean; error?: unknown };

export class ErrorBoundary<Region extends object = object> extends Component<ErrorBoundaryProps<Region>, State> {
  override state: State = { hasFailed: false };

  static getDerivedStateFromError(error: unknown): State {
    return { hasFailed: true, error };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    const props: ErrorBoundaryProps<Region> = this.props;
    if (props.doNotReport || props.shouldReport?.(error, props) === false) return;
    manuallyReportError({
      error,
      errorMessage: props.getErrorMessage?.(error, info, props) ?? `Error rendering view: ${String(error)}`,
      custom: props.getRollbarErrorDetails?.(error, info, props) ?? { stack: info.componentStack },
    });
  }

  override render() {
    const props: ErrorBoundaryProps<Region> = this.props;
    if (!this.state.hasFailed) return props.children;
    const ErrorRenderer: ComponentType<Region & { error: unknown }> = props.ErrorRenderer;
    return <ErrorRenderer {...props} error={this.state.error} />;
  }
}
