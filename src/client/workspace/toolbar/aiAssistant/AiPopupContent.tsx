import { useEffect, useSyncExternalStore } from 'react';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUser, getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { AiAssistantPopupResults } from './AiAssistantPopupResults.tsx';
import { AiAssistantPromptSection } from './AiAssistantPromptSection.tsx';
import { fetchConversationHistory } from './aiConversations.ts';
import { getAiToolStore } from './aiToolStore.ts';
import { fetchAiAssistantShortcuts } from './promptShortcuts.ts';
import './AiPopupContent.scss';

export function AiPopupContent({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const store = getAiToolStore(useAppSelector(getCurrentUserId));
  const state = useSyncExternalStore(store.subscribe, store.getState);

  const segment = useAppSelector((rootState) => getCurrentUser(rootState).get('userSegment'));
  useEffect(() => void dispatch(fetchAiAssistantShortcuts(segment)), [dispatch, segment]);
  useEffect(() => void fetchConversationHistory(store), [store]);

  return (
    <div className="AiAssistantPopup">
      <AiAssistantPromptSection {...{ store, state }} />
      <AiAssistantPopupResults {...{ state, currentBoardId }} />
    </div>
  );
}
