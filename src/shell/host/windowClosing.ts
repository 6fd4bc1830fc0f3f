import { ignoreFailure } from './pipe.ts';
import { finishesWithin } from './waiting.ts';
import type { WindowLine } from './windowLine.ts';
import type { WindowTarget } from './windowTarget.ts';

const CLOSE_TIMEOUT = 5000;

export function controlClosing({ page, closed }: WindowTarget, line: WindowLine) {
  let question: string | undefined;
  let isClosing = false;

  const answerDialog = (accept: boolean) => page.send('Page.handleJavaScriptDialog', { accept }).catch(ignoreFailure);

  function postVeto() {
    const isCloseVetoed = question !== undefined;
    line.post({ isCloseVetoed }, { userGesture: isCloseVetoed });
  }

  /** Only "Page.close" runs `beforeunload`, in which the editors hand over their last text. */
  async function close() {
    isClosing = true;
    // An open dialog holds up the page.
    void answerDialog(false);
    page.send('Page.close').catch(ignoreFailure);
    await finishesWithin(CLOSE_TIMEOUT, closed);
  }

  async function askAndClose() {
    // Dismissed before it is drawn: the browser's own question cannot say what would be lost.
    await answerDialog(false);
    const expression = `confirm(${JSON.stringify(question)})`;
    const { result } = await page.send<{ result: { value?: boolean } }>('Runtime.evaluate', { expression });
    if (result.value) await close();
  }

  page.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
    if (type !== 'beforeunload') return;
    if (isClosing || question === undefined) void answerDialog(true);
    else askAndClose().catch(ignoreFailure);
  });
  page.on('Page.domContentEventFired', postVeto);

  return {
    close,
    setCloseQuestion(next: string | undefined) {
      if (next === question) return;
      question = next;
      postVeto();
    },
  };
}
