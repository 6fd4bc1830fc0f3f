import type { Browser } from './browser.ts';
import { ignoreFailure, type Session } from './pipe.ts';

type Attachment = { sessionId: string; targetInfo: { targetId: string; url: string } };

export type WindowTarget = {
  page: Session;
  /** Also the id of the top frame. */
  targetId: string;
  closed: Promise<void>;
};

/** Takes hold of the browser's first page, which is the window. Pages that foreign frames open later are closed. */
export async function attachToWindow({ pipe, ended }: Browser): Promise<WindowTarget> {
  const first = Promise.withResolvers<Attachment>();
  let hasWindow = false;

  pipe.on<Attachment>('Target.attachedToTarget', (attachment) => {
    const { sessionId, targetInfo } = attachment;
    // Also for one that is about to be closed: while it waits, the page that opened it is frozen.
    pipe.getSession(sessionId).send('Runtime.runIfWaitingForDebugger').catch(ignoreFailure);
    if (!hasWindow) first.resolve(attachment);
    else if (!targetInfo.url.startsWith('devtools:')) {
      pipe.send('Target.closeTarget', { targetId: targetInfo.targetId }).catch(ignoreFailure);
    }
    hasWindow = true;
  });
  const filter = [{ type: 'page' }];
  await pipe.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter });

  const attachment = await Promise.race([first.promise, ended]);
  if (!('sessionId' in attachment)) throw new Error(`The browser has ended. ${attachment.complaint}`);

  const closed = new Promise<void>((resolve) => {
    pipe.on<{ sessionId: string }>('Target.detachedFromTarget', ({ sessionId }) => {
      if (sessionId === attachment.sessionId) resolve();
    });
    void ended.then(() => resolve());
  });
  return { page: pipe.getSession(attachment.sessionId), targetId: attachment.targetInfo.targetId, closed };
}
