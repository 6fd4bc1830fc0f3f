import { type KeyboardEvent, type SyntheticEvent, useEffect, useRef, useState } from 'react';
import { MAX_TYPED_TEXT_LENGTH, type PromptShortcut } from '#common/api/aiApi.ts';
import { sendAmplitudeEvent } from '../../../analytics/analyticsGateway.ts';
import { StyledButton } from '../../../components/buttons/StyledButton.tsx';
import { Spinner } from '../../../components/loaders/Spinner.tsx';
import { getPlatformFeaturesSelector } from '../../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { AiButton, AiListButton } from './aiButtons.tsx';
import { submitPrompt } from './aiConversations.ts';
import type { AiToolStore, LocalConversationState } from './aiToolStore.ts';
import { AiResultType } from './aiToolUtils.ts';
import {
  combineAssistantPromptMessage,
  constructMessagesFromPromptShortcuts,
  createUserPromptMessage,
  GENERATE_MORE_PROMPT_SHORTCUT,
  getFollowupRoot,
  getPromptMethod,
  getRootPromptShortcut,
} from './promptShortcuts.ts';

const DEFAULT_PLACEHOLDER = 'Write a sentence or two describing what you’d like';

const leadsOn = ({ children, requireTextInput }: PromptShortcut) => children.length > 0 || requireTextInput;

function getShortcutIconName(shortcut: PromptShortcut) {
  if (getPromptMethod(shortcut)) return 'ai-auto';
  if (shortcut === GENERATE_MORE_PROMPT_SHORTCUT) return 'ai-refresh';
  return leadsOn(shortcut) ? 'ai-advance' : undefined;
}

type PromptInputProps = { text: string; placeholder: string; onChange: (text: string) => void; onSubmit: () => void };

function PromptInput({ text, placeholder, onChange, onSubmit }: PromptInputProps) {
  const fieldRef = useRef<HTMLTextAreaElement>(null);
  const isTouch = useAppSelector((state) => getPlatformFeaturesSelector(state).isTouch);

  useEffect(() => {
    if (isTouch) return;
    // A popup cannot take the focus until it has been placed.
    const frame = requestAnimationFrame(() => fieldRef.current?.focus({ preventScroll: true }));
    return () => cancelAnimationFrame(frame);
  }, [isTouch]);

  function handleSubmit(event: SyntheticEvent) {
    event.preventDefault();
    if (text.trim()) onSubmit();
  }

  function handleKeyDown(event: KeyboardEvent) {
    if (event.key === 'Enter' && !event.shiftKey && !event.nativeEvent.isComposing) handleSubmit(event);
  }

  return (
    <form onSubmit={handleSubmit}>
      <textarea
        ref={fieldRef}
        aria-label="Prompt"
        maxLength={MAX_TYPED_TEXT_LENGTH}
        placeholder={placeholder}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={handleKeyDown}
        onPaste={(event) => event.stopPropagation()}
      />
      <StyledButton type="submit" className="primary" disabled={!text.trim()}>
        Submit
      </StyledButton>
    </form>
  );
}

export function AiPromptForm({ store, conversation }: { store: AiToolStore; conversation: LocalConversationState }) {
  const { _id, results, followups, stream, selectedPromptShortcuts: path } = conversation;
  const dispatch = useAppDispatch();
  const root = useAppSelector(getRootPromptShortcut);
  const [text, setText] = useState('');
  const node = path.at(-1) ?? (results.length > 0 ? getFollowupRoot(followups) : root);
  const shortcutType = results.length > 0 ? 'FOLLOW_UP' : 'BUILT_IN';

  function send(shortcuts: PromptShortcut[], typed?: string) {
    const builtOrFollowup = results.length > 0 ? 'FOLLOW_UP' : 'BUILT_IN';
    const earlierPrompts = results.filter(({ elementType }) => elementType === AiResultType.PROMPT_HISTORY);
    sendAmplitudeEvent({
      eventType: 'Submitted AI prompt',
      eventProperties: { promptType: typed ? 'CUSTOM' : builtOrFollowup, submission: earlierPrompts.length + 1 },
    });

    const messages = constructMessagesFromPromptShortcuts(shortcuts, dispatch);
    if (typed) messages.push(createUserPromptMessage(typed));
    const eventProperties = { type: shortcuts.length > 0 ? shortcutType : 'CUSTOM', number: results.length + 1 };
    sendAmplitudeEvent({ eventType: 'Submitted AI prompt', eventProperties });
    return submitPrompt(store, _id, combineAssistantPromptMessage(messages));
  }

  async function submitText() {
    if (await send(path, text.trim())) setText('');
  }

  function choose(shortcut: PromptShortcut) {
    // A follow-up's text is made from what is on the board.
    const prompt = shortcutType === 'BUILT_IN' ? shortcut.promptText : undefined;
    sendAmplitudeEvent({ eventType: 'Clicked AI prompt shortcut', eventProperties: { type: shortcutType, prompt } });
    if (leadsOn(shortcut)) store.update(_id, { selectedPromptShortcuts: [...path, shortcut] });
    else void send([...path, shortcut]);
  }

  if (stream) {
    return (
      <div className="AiAssistantPromptStreaming">
        <Spinner />
        <span role="status">Working on it...</span>
        <AiButton onClick={() => stream.abort()}>Cancel</AiButton>
      </div>
    );
  }

  const offered = node.children.filter(({ promptText }) => promptText);
  return (
    <>
      {node.question && <h2 key={node.question}>{node.question}</h2>}
      <div key={`offers-${node.id}`} className="AiButtonList">
        {offered.map((shortcut) => (
          <AiListButton key={shortcut.id} iconName={getShortcutIconName(shortcut)} onClick={() => choose(shortcut)}>
            {shortcut.promptText}
          </AiListButton>
        ))}
      </div>
      {offered.length > 0 && <div className="separator">or</div>}
      <PromptInput
        key={node.id}
        text={text}
        placeholder={node.placeholderText ?? DEFAULT_PLACEHOLDER}
        onChange={setText}
        onSubmit={submitText}
      />
    </>
  );
}
