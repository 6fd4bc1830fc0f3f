import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { getBoardNotificationPreference } from '#common/notifications/boardNotificationPreferenceUtils.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { setBoardNotificationPreferences } from './boardNotificationPreferencesActions.ts';

function getIsSubscribed(state: RootState, boardId: string) {
  const choices = state.get('notifications').get('boardNotificationPreferences');
  const branch = getBranchElements(getElements(state), boardId);
  return getBoardNotificationPreference(branch, (id) => choices.get(id)?.get('subscribed')) ?? true;
}

/** Whether the user hears of edits on the board, and the way to change that. */
export function useBoardSubscription(boardId: string) {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(getCurrentUserId);
  const isSubscribed = useAppSelector((state) => getIsSubscribed(state, boardId));
  const setSubscribed = (subscribed: boolean) =>
    dispatch(setBoardNotificationPreferences({ userId, boardId, preferences: { subscribed } }));
  return [isSubscribed, setSubscribed] as const;
}
