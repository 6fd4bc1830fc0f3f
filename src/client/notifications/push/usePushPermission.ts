import { useEffect, useState } from 'react';
import { logger } from '../../logger/logger.ts';
import { LoggerChannel } from '../../logger/loggerConstants.ts';
import { getPushNotificationsPermission, requestPushNotificationsPermission } from './pushNotificationsManager.ts';

const log = logger.createChannel(LoggerChannel.SERVICE_WORKER_PUSH_NOTIFICATION_MANAGER);

export function usePushPermission() {
  const [permission, setPermission] = useState(getPushNotificationsPermission);
  const [isAsking, setIsAsking] = useState(false);

  // The permission may have been changed in the browser's settings meanwhile.
  useEffect(() => {
    const update = () => setPermission(getPushNotificationsPermission());
    window.addEventListener('focus', update);
    return () => window.removeEventListener('focus', update);
  }, []);

  async function request() {
    if (isAsking) return;
    setIsAsking(true);
    try {
      await requestPushNotificationsPermission();
    } catch (error) {
      log.error('Unable to subscribe to notifications', error);
      window.alert('An error occurred trying to subscribe');
    }
    setIsAsking(false);
    setPermission(getPushNotificationsPermission());
  }

  return { permission, isAsking, request };
}
