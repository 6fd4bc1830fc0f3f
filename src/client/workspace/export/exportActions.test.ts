import { delay } from 'es-toolkit';
import { expect, it, vi } from 'vitest';
import { notifyBoardExport } from '#common/export/exportActions.ts';
import { createNetworkError, createTimeoutError } from '#common/utils/http/HttpError.ts';
import { openPopup } from '../../components/popupPanel/popupActions.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { popupOpenSelector } from '../../components/popupPanel/popupOpenSelector.ts';
import { getSessionId } from '../../device/deviceSessionService.ts';
import { downloadFile } from '../../element/attachments/downloadFile.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { mediaService } from '../../utils/services/mediaService.ts';
import { exportBoardMedia, getExportErrorText, takeFinishedArchives } from './exportActions.ts';

vi.mock('../../element/attachments/downloadFile.ts');
vi.mock('../../utils/services/mediaService.ts', () => ({ mediaService: { export: { exportBoardMedia: vi.fn() } } }));

it('downloads the archives of this window once, whichever board they are of', async () => {
  const store = createBoardStore();
  for (const [id, sessionId] of Object.entries({ own: getSessionId(), foreign: 'another window' }))
    store.dispatch(notifyBoardExport({ id, userId: 'ann', sessionId, fileName: `${id}.zip`, downloadUrl: id }));

  await store.dispatch(takeFinishedArchives());
  await store.dispatch(takeFinishedArchives());
  expect(vi.mocked(downloadFile).mock.calls.map(([, name]) => name)).toEqual(['own.zip']);
});

it('takes the notice back when the archive of this window has come', async () => {
  const store = createBoardStore();
  const hasNotice = () => popupOpenSelector(PopupId.EXPORT_BOARD)(store.getState());
  store.dispatch(openPopup(PopupId.EXPORT_BOARD));
  for (const sessionId of ['another window', getSessionId()]) {
    expect(hasNotice()).toBe(true);
    store.dispatch(notifyBoardExport({ id: 'board', userId: 'ann', sessionId, fileName: 'a.zip', downloadUrl: 'a' }));
    await store.dispatch(takeFinishedArchives());
  }
  expect(hasNotice()).toBe(false);
});

it('says that it waits for its turn while another export is made, and no longer', async () => {
  vi.useFakeTimers();
  const order = vi.mocked(mediaService.export.exportBoardMedia);
  order.mockRejectedValueOnce({ response: { status: 429 } }).mockRejectedValueOnce({ response: { status: 429 } });
  order.mockImplementationOnce(() => delay(3000).then(() => ({ data: { isMailed: false } })) as never);
  const showWaiting = vi.fn();
  const ordering = createBoardStore().dispatch(exportBoardMedia('board', showWaiting));
  await vi.advanceTimersByTimeAsync(3000);
  expect(showWaiting).toHaveBeenLastCalledWith(true);
  await vi.advanceTimersByTimeAsync(2000);
  expect(showWaiting).toHaveBeenLastCalledWith(false);

  await vi.advanceTimersByTimeAsync(3000);
  await ordering;
  expect(order).toHaveBeenCalledTimes(3);
  vi.useRealTimers();
});

it.each([
  [createNetworkError, /^No connection/],
  [createTimeoutError, /in time/],
])('blames the connection only where there is none: %o', (createError, text) => {
  expect(getExportErrorText(createError({ url: 'export/board' }))).toMatch(text);
});
