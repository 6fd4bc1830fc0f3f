import type { Line } from '../bridge.ts';

/** Draws the shell's questions. The first button is the default, and Escape chooses it. */
export function drawDialogs({ post, listen }: Line, root: ShadowRoot) {
  const create = <Tag extends keyof HTMLElementTagNameMap>(tag: Tag, textContent = '') =>
    Object.assign(document.createElement(tag), { textContent });

  const drawn = new Map<number, HTMLDialogElement>();

  listen((message) => {
    if ('withdrawnQuestionId' in message) drawn.get(message.withdrawnQuestionId)?.close('0');
    if (!('question' in message)) return;
    const { id, question } = message;
    const dialog = Object.assign(create('dialog'), { role: 'alertdialog', ariaLabel: question.title });
    const buttons = create('footer');
    question.buttons.forEach((label, index) => {
      buttons.appendChild(create('button', label)).onclick = () => dialog.close(String(index));
    });
    dialog.append(create('h1', question.title), create('p', question.message), buttons);
    dialog.onclose = () => {
      dialog.remove();
      drawn.delete(id);
      post({ channel: 'answer', payload: { id, button: Number(dialog.returnValue) } });
    };
    drawn.set(id, dialog);
    root.append(dialog);
    dialog.showModal();
  });

  // The page's shortcuts must not act on the board behind a question.
  addEventListener('keydown', (event) => root.querySelector('dialog') && event.stopImmediatePropagation(), true);
}

export function drawNotices({ listen }: Line, root: ShadowRoot) {
  listen((message) => {
    if (!('notice' in message)) return;
    const notice = Object.assign(document.createElement('output'), { textContent: message.notice });
    root.querySelector('output')?.remove();
    root.append(notice);
    setTimeout(() => notice.remove(), 5000);
  });
}
