import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';

/** Renews the subscription, which ends with the session and which the browser may have dropped. */
export function usePushMessages(userId: string | undefined) {
  useEffect(() => {
    if (!userId || globalThis.Notification?.permission !== 'granted') return;
    // The subscription waits a moment, so that the first board is loaded before it.
    const timer = setTimeout(() => {
      import('./pushNotificationsManager.ts').then((manager) => manager.receivePushMessages(), noop);
    }, SECOND);
    return () => clearTimeout(timer);
  }, [userId]);
}
