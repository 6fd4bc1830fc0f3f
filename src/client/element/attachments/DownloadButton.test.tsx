import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DownloadButton } from './DownloadButton.tsx';
import { type DownloadProgress, downloadFile } from './downloadFile.ts';

vi.mock('./downloadFile.ts');
vi.mock('./attachmentsService.ts');
vi.mock('../../analytics/errorReporting.ts');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function startDownload() {
  const transfer = Promise.withResolvers<void>();
  const onDownloadEnd = vi.fn();
  vi.mocked(downloadFile).mockReturnValue(transfer.promise);
  const { container } = render(
    <DownloadButton url="/plan.pdf" onDownloadEnd={onDownloadEnd}>
      Download
    </DownloadButton>,
  );
  fireEvent.click(screen.getByRole('link'));
  const report = (progress: DownloadProgress) => act(() => vi.mocked(downloadFile).mock.lastCall?.[2](progress));
  return { container, transfer, report, onDownloadEnd };
}

it('shows a bar without numbers until it has some, and keeps it long enough to be read', async () => {
  const { container, transfer, report } = startDownload();
  expect(screen.getByRole('progressbar').hasAttribute('aria-valuenow')).toBe(false);
  expect(container.innerHTML).not.toContain('NaN');

  report({ loaded: 3_400_000, total: 12_000_000 });
  expect(container.textContent).toBe('3.4 / 12 MB');

  await act(async () => transfer.resolve());
  act(() => vi.advanceTimersByTime(1400));
  expect(screen.queryByRole('link')).toBeNull();
  act(() => vi.advanceTimersByTime(100));
  expect(container.textContent).toBe('Download');
});

it('says at once that a download failed, and offers the link again', async () => {
  const { container, transfer, onDownloadEnd } = startDownload();
  await act(async () => transfer.reject(new Error('Gone')));
  expect(container.textContent).toBe('DownloadThe download failed.');
  expect(onDownloadEnd).toHaveBeenCalledOnce();
});
