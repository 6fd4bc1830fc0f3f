import { useEffectEvent } from 'react';
import { useAppSelector } from '../../store/storeHooks.ts';
import { useUpdateEffect } from '../react/useUpdateEffect.ts';
import { selectIsSocketConnected } from './socketConnectionSelector.ts';

/** Asks again for those who still look at a failure when the connection returns. */
export function useRetryOnceConnected(hasFailed: boolean, retry: () => unknown) {
  const isConnected = useAppSelector(selectIsSocketConnected);
  const retryIfDue = useEffectEvent(() => {
    if (isConnected && hasFailed) retry();
  });
  useUpdateEffect(() => retryIfDue(), [isConnected]);
}
