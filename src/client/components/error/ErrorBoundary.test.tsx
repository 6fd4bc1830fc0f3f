/*
 * Renders a component that throws inside an `ErrorBoundary` and checks the fallback's text, what
 * is logged, and that clicks stay inside.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { logger } from '../../logger/logger.ts';
import { DefaultErrorRenderer } from './DefaultErrorRenderer.tsx';
import { ErrorBoundary } from './ErrorBoundary.tsx';

// Restores the logger, so that no case sees the calls of the one before.
afterEach(() => vi.restoreAllMocks());

// The null case shows that a failure is recognised without an error object, and the last that
// `doNotReport` silences the log but not the fallback.
it.each([
  [new Error('Broken'), false, ['In search: Error: Broken']],
  [null, false, ['In search: null']],
  [new Error('Broken'), true, []],
])('contains a thrown %s (unreported: %s)', async (thrown, doNotReport, reports) => {
  const logError = vi.spyOn(logger, 'error').mockImplementation(() => {});
  const onOuterClick = vi.fn();
  // Throws at every draw, so a second attempt by React fails as well.
  const Broken = () => {
    throw thrown;
  };
  render(
    <div role="none" onClick={onOuterClick}>
      <ErrorBoundary<{ popupId: string }>
        popupId="search"
        doNotReport={doNotReport}
        ErrorRenderer={DefaultErrorRenderer}
        getErrorMessage={(error, _info, { popupId }) => `In ${popupId}: ${error}`}
      >
        <Broken />
      </ErrorBoundary>
    </div>,
    { onCaughtError: () => {} },
  );

  await userEvent.click(screen.getByText('Otherwise'));
  // The prefix is added to the error's own string: "Error: Error: Broken", or "Error: null".
  expect(screen.getByLabelText<HTMLTextAreaElement>('Error details').value).toContain(`Error: ${thrown}`);
  expect(logError.mock.calls.map(([message]) => message)).toEqual(reports);
  // The click on the summary above would have reached the outer element if the frame let it
  // bubble.
  expect(onOuterClick).not.toHaveBeenCalled();
});
