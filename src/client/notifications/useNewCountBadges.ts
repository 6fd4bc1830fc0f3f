import { noop } from 'es-toolkit';
import { useEffect } from 'react';
import { useAppSelector } from '../store/storeHooks.ts';
import faviconWithDot from './faviconWithDot.svg?no-inline';
import { newNotificationsCountSelector } from './notificationGroupsSelector.ts';

/** A dot on the tab's icon, and the number on the icon of an installed web application. */
export function useNewCountBadges() {
  const count = useAppSelector(newNotificationsCountSelector);
  const hasNew = count > 0;

  useEffect(() => {
    const link = document.querySelector<HTMLLinkElement>('link[rel~="icon"]');
    if (!hasNew || !link) return;
    const plain = link.href;
    link.href = faviconWithDot;
    return () => {
      link.href = plain;
    };
  }, [hasNew]);

  useEffect(() => void navigator.setAppBadge?.(count).catch(noop), [count]);
}
