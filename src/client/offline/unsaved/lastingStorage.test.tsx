/*
 * Checks when the browser is asked to keep this device's storage, with the browser's `persist`
 * replaced by a mock that counts the questions. Each test opens a page, that is a fresh store with
 * one element and a signed-in user, and then edits or adds a file. The mark of having asked lies
 * in session storage, which outlives such a store but is emptied between the tests.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { SECOND } from '#common/utils/timeUtil.ts';
import { updateElement } from '../../element/actions/elementUpdateActions.ts';
import { keepUpload } from '../../element/attachments/keepUpload.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { createSocketHarness } from '../../utils/socket/testing/socketHarness.ts';
import { visibleConnectionStatusChanged } from '../visibleConnectionStatus/visibleConnectionStatusActions.ts';
import { VisibleConnectionStatus } from '../visibleConnectionStatus/visibleConnectionStatusConstants.ts';

/**
 * Answers false, as a browser that declines does. The answer changes nothing: even then the
 * question is not put again.
 */
const persist = vi.fn(async () => false);
vi.stubGlobal('navigator', { ...navigator, storage: { persist } });

function openPage() {
  const { store, signIn } = createSocketHarness();
  store.dispatch(loadTestElements({ id: 'note', acl: { ann: 31 } }));
  signIn('ann');
  return {
    show: (status: VisibleConnectionStatus) => store.dispatch(visibleConnectionStatusChanged(status)),
    write: () => store.dispatch(updateElement({ id: 'note', changes: { title: 'Mine' } })),
    addFile: () => store.dispatch(keepUpload(new File(['a'], 'a.txt'), { elementId: 'note' })),
  };
}

beforeEach(() => {
  vi.useFakeTimers();
  persist.mockClear();
  sessionStorage.clear();
});

it('asks for room that the browser does not clear once something is written without a line, and never again', () => {
  const page = openPage();
  page.write();
  page.show(VisibleConnectionStatus.disconnected);
  // Neither the edit made while there was a line nor the loss of the line is enough. It takes an
  // edit made after the loss.
  expect(persist).not.toHaveBeenCalled();
  page.write();
  page.write();
  expect(persist).toHaveBeenCalledOnce();

  // A second store over the same session storage stands for a reload, so the mark set above still
  // holds.
  const reloaded = openPage();
  reloaded.show(VisibleConnectionStatus.disconnected);
  reloaded.write();
  expect(persist).toHaveBeenCalledOnce();
});

it('asks for it when a file has to wait, but not for one that is sent at once', async () => {
  const page = openPage();
  // This upload ends at once, so nothing of it is waiting when the ten seconds have passed. The
  // next one is left open.
  page.addFile().end();
  await vi.advanceTimersByTimeAsync(10 * SECOND);
  expect(persist).not.toHaveBeenCalled();
  page.addFile();
  await vi.advanceTimersByTimeAsync(10 * SECOND);
  expect(persist).toHaveBeenCalledOnce();
});
