import { noop } from 'es-toolkit';
import { expect, it } from 'vitest';
import { controlClosing } from './windowClosing.ts';
import type { WindowLine } from './windowLine.ts';
import type { WindowTarget } from './windowTarget.ts';

const UPLOADING = { type: 'warning', title: 'Files are uploading', message: 'They will be lost' };

it('withdraws its question when the reason for it has ended, but not when it is only told again', async () => {
  const target = { page: { send: async () => ({}), on: noop }, closed: new Promise(noop) } as unknown as WindowTarget;
  const line = { post: noop, onPageLoad: noop } as unknown as WindowLine;
  let withdrawal: AbortSignal | undefined;
  const { mayReload, setCloseQuestion } = controlClosing(target, line, async (_question, signal) => {
    withdrawal = signal;
    await new Promise((resolve) => signal.addEventListener('abort', resolve));
    return 0;
  });

  setCloseQuestion(UPLOADING);
  const answer = mayReload();
  setCloseQuestion({ ...UPLOADING });
  expect(withdrawal?.aborted).toBe(false);
  setCloseQuestion(undefined);
  expect(await answer).toBe(false);
});
