import type { HostQuestion } from './hostTypes.ts';
import type { WindowLine } from './windowLine.ts';

/** Answers the function that asks, and gives the index of the chosen button: the first, if the page goes meanwhile. */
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

  return async (question: HostQuestion) => {
    await line.whenPageLoaded();
    return new Promise<number>((resolve) => {
      lastId += 1;
      open.set(lastId, resolve);
      line.post({ id: lastId, question });
    });
  };
}
