import { useEffect, useState, useSyncExternalStore } from 'react';
import { CONVERSATION_HISTORY_LIMIT } from '#common/api/aiApi.ts';
import { sendAmplitudeEvent } from '../../../analytics/analyticsGateway.ts';
import { Spinner } from '../../../components/loaders/Spinner.tsx';
import { modalOpened } from '../../../components/modal/modalActions.ts';
import { ModalName } from '../../../components/modal/modalConstants.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentUser, getCurrentUserId } from '../../../user/currentUserSelector.ts';
import { classNames } from '../../../utils/classNames.ts';
import { AiAssistantPopupResults } from './AiAssistantPopupResults.tsx';
import { AiPromptForm } from './AiPromptForm.tsx';
import { AiButton, AiListButton } from './aiButtons.tsx';
import { fetchConversationHistory, openConversation } from './aiConversations.ts';
import { getAiToolStore, isInHistory, type LocalConversationState } from './aiToolStore.ts';
import { fetchAiAssistantShortcuts } from './promptShortcuts.ts';
import './AiPopupContent.scss';

const getConversationTitle = ({ title, results: [first] }: LocalConversationState) =>
  title || (first && 'text' in first && first.text) || 'Untitled';

type HistoryProps = { entries: LocalConversationState[]; onOpen: (id: string) => void; onBack: () => void };

const ConversationHistory = ({ entries, onOpen, onBack }: HistoryProps) => (
  <section className="prompt-section">
    <header>
      <AiButton iconName="ai-back" onClick={onBack}>
        Back
      </AiButton>
    </header>
    <h2>History</h2>
    <div className="AiButtonList">
      {entries.map((entry) => (
        <AiListButton key={entry._id} iconName="ai-advance" onClick={() => onOpen(entry._id)}>
          {getConversationTitle(entry)}
        </AiListButton>
      ))}
    </div>
  </section>
);

export function AiPopupContent({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const store = getAiToolStore(useAppSelector(getCurrentUserId));
  const { conversations, currentConversationId } = useSyncExternalStore(store.subscribe, store.getState);
  const [mode, setMode] = useState<'PROMPTS' | 'HISTORY' | 'FROM_HISTORY'>('PROMPTS');

  const segment = useAppSelector((state) => getCurrentUser(state).get('userSegment'));
  useEffect(() => void dispatch(fetchAiAssistantShortcuts(segment)), [dispatch, segment]);
  useEffect(() => void fetchConversationHistory(store), [store]);

  const conversation = store.getConversation(currentConversationId);
  const { results, fetched, fetching, stream, title } = conversation;
  const history = conversations.filter(isInHistory).slice(0, CONVERSATION_HISTORY_LIMIT);
  const isStarted = isInHistory(conversation) || conversation.selectedPromptShortcuts.length > 0;

  function openHistory() {
    setMode('HISTORY');
    sendAmplitudeEvent({ eventType: 'Viewed AI history' });
  }

  function openEntry(id: string) {
    setMode('FROM_HISTORY');
    sendAmplitudeEvent({ eventType: 'Selected AI history entry' });
    void openConversation(store, id);
  }

  function leaveConversation() {
    store.selectNew();
    if (mode === 'FROM_HISTORY') setMode('HISTORY');
  }

  function leaveFeedback() {
    const debugInfo = results.find((result) => 'debugInfo' in result)?.debugInfo;
    dispatch(modalOpened(ModalName.AI_REPORT_FEEDBACK, { conversationId: currentConversationId, title, debugInfo }));
  }

  if (mode === 'HISTORY') {
    return (
      <div className="AiAssistantPopup">
        <ConversationHistory entries={history} onOpen={openEntry} onBack={() => setMode('PROMPTS')} />
      </div>
    );
  }

  return (
    <div className="AiAssistantPopup">
      <section key={currentConversationId} className={classNames('prompt-section', { returned: !isStarted })}>
        {isStarted && !stream && (
          <header>
            <AiButton iconName="ai-back" onClick={leaveConversation}>
              {mode === 'FROM_HISTORY' ? 'Back' : 'Start over'}
            </AiButton>
            {results.length > 0 && <AiButton onClick={leaveFeedback}>Leave feedback</AiButton>}
          </header>
        )}
        {fetching && <Spinner />}
        {fetched && <AiPromptForm {...{ store, conversation }} />}
        {!isStarted && history.length > 0 && (
          <AiButton iconName="ai-history" onClick={openHistory}>
            History
          </AiButton>
        )}
      </section>
      <AiAssistantPopupResults {...{ conversation, currentBoardId }} />
    </div>
  );
}
