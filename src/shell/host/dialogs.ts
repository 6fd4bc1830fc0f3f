import type { HostQuestion } from './hostTypes.ts';
import type { WindowLine } from './windowLine.ts';

/**
 * Answers the function that asks. That gives the index of the chosen button, or of the first if the page goes or the
 * question is withdrawn.
 */
export function controlDialogs(line: WindowLine) {
  const open = new Map<number, (button: number) => void>();
  let lastId = 0;

  function settle(id: number, button: number) {
    open.get(id)?.(button);
    open.delete(id);
  }

  line.on('answer', ({ id, button }) => settle(id, button));
  line.onPageGone(() => {
    for (const id of open.keys()) settle(id, 0);
  });

  return async (question: HostQuestion, withdrawal?: AbortSignal) => {
    await line.whenPageLoaded();
    if (withdrawal?.aborted) return 0;
    return new Promise<number>((resolve) => {
      const id = ++lastId;
      open.set(id, resolve);
      line.post({ id, question });
      withdrawal?.addEventListener('abort', () => {
        line.post({ withdrawnQuestionId: id });
        settle(id, 0);
      });
    });
  };
}
