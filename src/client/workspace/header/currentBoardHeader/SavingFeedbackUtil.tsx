import { useEffect, useState } from 'react';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { VisibleConnectionStatus } from '#client/offline/visibleConnectionStatus/visibleConnectionStatusConstants.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useUpdateEffect } from '#client/utils/react/useUpdateEffect.ts';
import { waitForEditsSaved } from '#client/utils/socket/saveCheck.ts';
import { selectIsSocketSilent, selectVisibleConnectionStatus } from '#client/utils/socket/socketConnectionSelector.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import './SavingFeedbackUtil.scss';

const SAVING_MESSAGE_DISPLAY_DURATION = 2 * SECOND;
const SAVED_MESSAGE_DISPLAY_DURATION = 4 * SECOND;

/** Never says "saved" before the service has answered every edit. */
function useSavingPhase() {
  const dispatch = useAppDispatch();
  const lastSaved = useAppSelector((state) => state.get('lastSaved'));
  const isConnected = useAppSelector(selectVisibleConnectionStatus) === VisibleConnectionStatus.connected;
  const [phase, setPhase] = useState<'hidden' | 'saving' | 'saved'>('hidden');

  useUpdateEffect(() => {
    if (isConnected) setPhase('saving');
  }, [lastSaved]);

  useEffect(() => {
    if (phase === 'hidden') return;
    let isSuperseded = false;
    const moveOn = async () => {
      if (phase === 'saved') return setPhase('hidden');
      await dispatch(waitForEditsSaved());
      if (!isSuperseded) setPhase('saved');
    };
    const timer = setTimeout(
      moveOn,
      phase === 'saved' ? SAVED_MESSAGE_DISPLAY_DURATION : SAVING_MESSAGE_DISPLAY_DURATION,
    );
    return () => {
      isSuperseded = true;
      clearTimeout(timer);
    };
  }, [phase, lastSaved, dispatch]);

  return phase;
}

export function SavingFeedbackUtil() {
  const phase = useSavingPhase();
  const connectionStatus = useAppSelector(selectVisibleConnectionStatus);
  const isSilent = useAppSelector(selectIsSocketSilent) && connectionStatus === VisibleConnectionStatus.connected;
  const isInterrupted = isSilent || connectionStatus === VisibleConnectionStatus.interrupted;
  // Nothing is being saved without a connection, for which the window has a sentence of its own.
  const hidden = !isInterrupted && (phase === 'hidden' || connectionStatus === VisibleConnectionStatus.disconnected);

  return (
    <div className={classNames('SavingFeedbackUtil CurrentBoardHeaderStatus', { hidden })}>
      {isInterrupted ? (
        <>
          <Spinner strokeWeightMultiplier={2} />
          <span className="connection-interrupted" role="alert">
            Trying to reconnect...
          </span>
        </>
      ) : phase === 'saving' ? (
        <span className="saving">Saving...</span>
      ) : (
        <span className="save">Saved</span>
      )}
    </div>
  );
}
