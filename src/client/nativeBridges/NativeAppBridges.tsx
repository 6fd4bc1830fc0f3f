import { useEffect } from 'react';
import { isCurrentBoardFetched } from '../element/board/boardSelector.ts';
import { newNotificationsCountSelector } from '../notifications/notificationGroupsSelector.ts';
import { getNativePlugin } from '../platform/nativePlugins.ts';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import { getCurrentUserId, getCurrentUserIsGuest } from '../user/currentUserSelector.ts';
import { useBooleanRatchet } from '../utils/react/useBooleanRatchet.ts';
import { attachAppLifecycle, attachPencil, attachSafeArea, attachTokenHandOff } from './appBridges.ts';
import { useCrashRecovery } from './crashRecovery/useCrashRecovery.ts';
import { attachDeepLinking } from './deepLinks.ts';
import { attachEditingCommands, attachKeyboardShortcuts } from './editingCommands.ts';
import { attachBridges } from './nativeListeners.ts';
import { attachViewers } from './nativeViewers.ts';
import { addListenerForPushNotificationRegistration } from './pushRegistration.ts';
import { attachNavigation, attachQuickAdd } from './quickNotesBridges.ts';
import { attachShareExtensions } from './shareExtensionActions.ts';
import { useNativeThemeManager } from './useNativeThemeManager.ts';

const APP_BRIDGES = [attachDeepLinking, attachAppLifecycle, attachTokenHandOff, attachSafeArea];

/** Bridges that act on a board, so the native side is kept waiting until one is there. */
const WORKSPACE_BRIDGES = [
  attachShareExtensions,
  attachNavigation,
  attachQuickAdd,
  attachEditingCommands,
  attachKeyboardShortcuts,
  attachPencil,
  attachViewers,
];

/** Joins the page to the native phone or tablet app that hosts it. No other host loads this. */
export function NativeAppBridges() {
  const store = useAppStore();
  const hasWorkspace = useBooleanRatchet(useAppSelector(isCurrentBoardFetched));
  const badgeCount = useAppSelector(newNotificationsCountSelector);
  const accountId = useAppSelector((state) => (getCurrentUserIsGuest(state) ? undefined : getCurrentUserId(state)));
  useNativeThemeManager();
  useCrashRecovery();

  useEffect(() => attachBridges(store, APP_BRIDGES), [store]);

  useEffect(() => {
    if (!hasWorkspace) return;
    const detach = attachBridges(store, WORKSPACE_BRIDGES);
    void getNativePlugin('LifecyclePlugin')?.webDidLoad();
    return detach;
  }, [store, hasWorkspace]);

  // The device's token is stored for an account, so each one that signs in registers it anew.
  useEffect(() => {
    if (hasWorkspace && accountId) return attachBridges(store, [addListenerForPushNotificationRegistration]);
  }, [store, hasWorkspace, accountId]);

  useEffect(() => void getNativePlugin('NotificationsPlugin')?.updateNotificationBadge({ badgeCount }), [badgeCount]);

  return null;
}
