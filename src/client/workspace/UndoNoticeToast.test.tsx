import { act, screen } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { SECOND } from '#common/utils/timeUtil.ts';
import { ToastProvider } from '../structural/toast/ToastProvider.tsx';
import { ToastRenderer } from '../structural/toast/ToastRenderer.tsx';
import { renderWithStores } from '../testing/renderWithStores.tsx';
import { UndoNotice } from '../utils/undoRedo/undoRedoConstants.ts';
import { showUndoNotice } from '../utils/undoRedo/undoRedoStackActions.ts';
import { WorkspaceToasts } from './WorkspaceToasts.tsx';

it('shows the notice of a second press for its full time', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { store } = renderWithStores(
    <ToastProvider>
      <WorkspaceToasts />
      <ToastRenderer />
    </ToastProvider>,
  );
  const countAfter = (seconds: number) => {
    // What has ended then leaves in the second part.
    for (const part of [seconds - 1, 1]) act(() => void vi.advanceTimersByTime(part * SECOND));
    return screen.queryAllByText(UndoNotice.GONE).length;
  };

  for (const _press of [1, 2]) {
    act(() => void store.dispatch(showUndoNotice(UndoNotice.GONE)));
    expect(countAfter(4)).toBe(1);
  }
  expect(countAfter(2)).toBe(0);
});
