import { isEqual } from 'es-toolkit';
import { ignoreFailure } from '#chromium/pipe.ts';
import type { HostQuestion } from './hostTypes.ts';
import { finishesWithin } from './waiting.ts';
import type { WindowLine } from './windowLine.ts';
import type { WindowTarget } from './windowTarget.ts';

const CLOSE_TIMEOUT = 5000;
const BUTTONS = ['Keep open', 'Close anyway'];
const RELOAD_QUESTION = {
  message: 'They will be lost if you reload this window',
  buttons: ['Cancel', 'Reload anyway'],
};

type Ask = (question: HostQuestion, withdrawal: AbortSignal) => Promise<number>;
type CloseQuestion = Omit<HostQuestion, 'buttons'>;

export function controlClosing({ page, closed }: WindowTarget, line: WindowLine, ask: Ask) {
  let question: CloseQuestion | undefined;
  /** Withdraws the question that is being asked. */
  let asking: AbortController | undefined;
  let isClosing = false;

  const answerDialog = (accept: boolean) => page.send('Page.handleJavaScriptDialog', { accept }).catch(ignoreFailure);

  /** Only "Page.close" runs `beforeunload`, in which the editors hand over their last text. */
  const requestClose = () => void page.send('Page.close').catch(ignoreFailure);

  /** A page that the user has never touched cannot veto its closing. */
  function postVeto() {
    const isCloseVetoed = question !== undefined;
    line.post({ isCloseVetoed }, { userGesture: isCloseVetoed });
  }

  async function close() {
    isClosing = true;
    // An open dialog of the browser holds up the page.
    void answerDialog(false);
    requestClose();
    await finishesWithin(CLOSE_TIMEOUT, closed);
  }

  async function confirm(asked: HostQuestion) {
    if (asking) return false;
    asking = new AbortController();
    // The window may have been closed from the task bar.
    page.send('Page.bringToFront').catch(ignoreFailure);
    const button = await ask(asked, asking.signal);
    asking = undefined;
    return button > 0;
  }

  async function askAndClose(asked: CloseQuestion) {
    // The browser's own question is dismissed before it is drawn: it cannot say what would be lost.
    await answerDialog(false);
    if (await confirm({ ...asked, buttons: BUTTONS })) await close();
  }

  page.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
    if (type !== 'beforeunload') return;
    void (isClosing || !question ? answerDialog(true) : askAndClose(question));
  });
  line.onPageLoad(postVeto);

  return {
    close,
    requestClose,
    /** A reload loses what closing would lose. */
    mayReload: async () => !question || confirm({ ...question, ...RELOAD_QUESTION }),
    setCloseQuestion(next: CloseQuestion | undefined) {
      if (isEqual(next, question)) return;
      question = next;
      // What the question speaks of is no longer at stake.
      asking?.abort();
      postVeto();
    },
  };
}
