import type { ErrorInfo, ReactNode } from 'react';
import { ErrorBoundary } from '../../components/error/ErrorBoundary.tsx';
import { ElementErrorRendererSwitch, type FailedElement } from './ElementErrorRenderer.tsx';
import { isGrammarlyError, isGrammarlyInstalled } from './grammarlyUtils.ts';

const getErrorMessage = (error: unknown) =>
  `Error rendering element: ${isGrammarlyError(error) ? 'Grammarly error: ' : ''}${String(error)}`;

const getRollbarErrorDetails = (_error: unknown, info: ErrorInfo, { elementId }: FailedElement) => ({
  elementId,
  stack: info.componentStack,
  hasGrammarly: isGrammarlyInstalled(),
});

const knownFailures = new Set<string>();

/** Whether the failure is a new one: a broken element fails anew each time that it comes into view. */
function isNewFailure(error: unknown, { elementId }: FailedElement) {
  const failure = `${elementId} ${String(error)}`;
  const isNew = !knownFailures.has(failure);
  knownFailures.add(failure);
  return isNew;
}

/** A failure while drawing an element costs only that element's place. */
export const ElementErrorBoundary = (props: FailedElement & { children: ReactNode }) => (
  <ErrorBoundary<FailedElement>
    {...props}
    doNotReport={props.isPresentational}
    shouldReport={isNewFailure}
    ErrorRenderer={ElementErrorRendererSwitch}
    getErrorMessage={getErrorMessage}
    getRollbarErrorDetails={getRollbarErrorDetails}
  />
);
