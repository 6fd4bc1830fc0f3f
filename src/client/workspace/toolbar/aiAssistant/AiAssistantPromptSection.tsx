import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { TransitionGroup } from '#client/components/animations/TransitionGroup.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { modalOpened } from '#client/components/modal/modalActions.ts';
import { ModalName } from '#client/components/modal/modalConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { CONVERSATION_HISTORY_LIMIT } from '#common/api/aiApi.ts';
import { AiAssistantPopupPromptFormContent } from './AiAssistantPopupPromptFormContent.tsx';
import { AiButton, AiListButton, AiModeHeaderSection, AiModeHeading } from './aiButtons.tsx';
import { openConversation } from './aiConversations.ts';
import {
  AI_TRANSITION_GROUP_DURATION,
  AiToolMode,
  type AiToolState,
  type AiToolStore,
  AiTransitionDirection,
  getConversationHistory,
  getCurrentConversation,
  hasAiHistory,
  isCurrentConversationStarted,
  type LocalConversationState,
} from './aiToolStore.ts';

type SectionProps = { store: AiToolStore; state: AiToolState; className?: string };

const getPromptButtonTitle = ({ title, results: [first] }: LocalConversationState) =>
  title || (first && 'text' in first && first.text) || 'Untitled';

function openHistory(store: AiToolStore, transitionDirection: AiTransitionDirection) {
  store.set({ mode: AiToolMode.HISTORY, returnMode: AiToolMode.HISTORY, transitionDirection });
  sendAmplitudeEvent({ eventType: 'Viewed AI history' });
}

function AiAssistantPopupConversationHistory({ store, state, className }: SectionProps) {
  function leave() {
    store.set({
      mode: AiToolMode.PROMPTS,
      returnMode: AiToolMode.PROMPTS,
      transitionDirection: AiTransitionDirection.DOWN,
    });
  }

  function open(id: string) {
    store.set({ mode: AiToolMode.PROMPTS, transitionDirection: AiTransitionDirection.UP });
    sendAmplitudeEvent({ eventType: 'Selected AI history entry' });
    void openConversation(store, id);
  }

  return (
    <div className={classNames('prompt-section-content', className)}>
      <AiModeHeaderSection>
        <AiButton className="back-button" iconName="ai-back" onClick={leave}>
          Back
        </AiButton>
      </AiModeHeaderSection>
      <AiModeHeading>History</AiModeHeading>
      <div className="AiButtonList">
        {getConversationHistory(state)
          .slice(0, CONVERSATION_HISTORY_LIMIT)
          .map((entry) => (
            <AiListButton key={entry._id} onClick={() => open(entry._id)}>
              {getPromptButtonTitle(entry)}
            </AiListButton>
          ))}
      </div>
    </div>
  );
}

function AiAssistantPopupPromptForm({ store, state, className }: SectionProps) {
  const dispatch = useAppDispatch();
  const conversation = getCurrentConversation(state);
  const { _id: conversationId, results, fetched, fetching, stream, title } = conversation;
  const isStarted = isCurrentConversationStarted(state);
  const isFromHistory = state.returnMode === AiToolMode.HISTORY;

  function leave() {
    store.set({ transitionDirection: AiTransitionDirection.DOWN });
    store.selectNewConversation();
    if (isFromHistory) openHistory(store, AiTransitionDirection.DOWN);
  }

  function leaveFeedback() {
    const debugInfo = results.find((result) => 'debugInfo' in result)?.debugInfo;
    dispatch(modalOpened(ModalName.AI_REPORT_FEEDBACK, { conversationId, title, debugInfo }));
  }

  return (
    <div className={classNames('prompt-section-content', className)}>
      {isStarted && !stream && (
        <AiModeHeaderSection>
          <AiButton iconName="ai-back" onClick={leave}>
            {isFromHistory ? 'Back' : 'Start over'}
          </AiButton>
          {results.length > 0 && (
            <AiButton className="feedback-button" onClick={leaveFeedback}>
              Leave feedback
            </AiButton>
          )}
        </AiModeHeaderSection>
      )}
      {fetching && <Spinner />}
      {fetched && <AiAssistantPopupPromptFormContent {...{ store, conversation }} />}
      {!isStarted && hasAiHistory(state) && (
        <AiButton
          className="history-button"
          iconName="ai-history"
          onClick={() => openHistory(store, AiTransitionDirection.UP)}
        >
          History
        </AiButton>
      )}
    </div>
  );
}

export function AiAssistantPromptSection(props: SectionProps) {
  const { mode, currentConversationId, transitionDirection } = props.state;

  return (
    <section className={`AiAssistantPromptSection towards-${transitionDirection}`}>
      <TransitionGroup name={`fade-${transitionDirection}`} timeout={AI_TRANSITION_GROUP_DURATION}>
        {mode === AiToolMode.HISTORY ? (
          <AiAssistantPopupConversationHistory key={mode} {...props} />
        ) : (
          <AiAssistantPopupPromptForm key={currentConversationId} {...props} />
        )}
      </TransitionGroup>
    </section>
  );
}
