import { useEffect, useEffectEvent, useState } from 'react';
import { delay } from '#common/utils/lib/delay.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { LinkButton } from '../components/buttons/LinkButton.tsx';
import { refreshBoard } from '../element/board/boardService.ts';
import { checkAppServerConnection } from '../offline/appServerConnectionUtil.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import './BoardOutOfReach.scss';

const CHECK_INTERVAL = 3 * SECOND;

/** In the place of a board that this device has never loaded. The next connection brings it. */
export function BoardOutOfReach({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);
  const tryAgain = () =>
    dispatch(refreshBoard({ boardId: currentBoardId, loadAncestors: true })).catch(ignoreFetchFailure);

  const [isTrying, setIsTrying] = useState(false);
  async function tryByHand() {
    setIsTrying(true);
    await tryAgain();
    setIsTrying(false);
  }

  const tryOnceServed = useEffectEvent(async () => {
    if (await checkAppServerConnection()) await tryAgain();
  });
  useEffect(() => {
    // Whoever is signed in has a socket that tells of the connection.
    let isWaiting = isGuest;
    async function wait() {
      for (; isWaiting; await delay(CHECK_INTERVAL)) await tryOnceServed();
    }
    void wait();
    return () => {
      isWaiting = false;
    };
  }, [isGuest]);

  return (
    <div className="BoardOutOfReach WorkspacePositioner" role="alert">
      <p>This board isn't on this device yet. It opens as soon as there is a connection.</p>
      <LinkButton onClick={tryByHand} disabled={isTrying}>
        {isTrying ? 'Trying…' : 'Try again'}
      </LinkButton>
    </div>
  );
}
