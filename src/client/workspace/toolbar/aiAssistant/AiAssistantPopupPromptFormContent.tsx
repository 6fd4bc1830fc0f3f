import { type KeyboardEvent, type SyntheticEvent, useEffect, useRef, useState } from 'react';
import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { getPlatformFeaturesSelector } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { isForInputMethod } from '#client/utils/keyboard/keyBindings.ts';
import { MAX_TYPED_TEXT_LENGTH, type PromptShortcut } from '#common/api/aiApi.ts';
import { AiButton, AiListButton, type AiListButtonType, AiModeHeading } from './aiButtons.tsx';
import { handlePromptSubmit } from './aiConversations.ts';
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

/** In milliseconds. */
const WORD_DELAY = 60;
const DEFAULT_PLACEHOLDER = "Write a sentence or two describing what you'd like";

const leadsOn = ({ children, requireTextInput }: PromptShortcut) => children.length > 0 || requireTextInput;

function getAiListButtonType(shortcut: PromptShortcut): AiListButtonType {
  if (getPromptMethod(shortcut)) return 'AUTO_GENERATE';
  if (shortcut.id === GENERATE_MORE_PROMPT_SHORTCUT.id) return 'REFRESH';
  return leadsOn(shortcut) ? 'ADVANCE' : 'SUBMIT';
}

const AnimatedText = ({ text }: { text: string }) => (
  <span className="animated-text">
    {text.split(' ').map((word, index) => (
      <span key={index} style={{ animationDelay: `${index * WORD_DELAY}ms` }}>
        {word}{' '}
      </span>
    ))}
  </span>
);

type ShortcutButtonProps = { shortcut: PromptShortcut; isStreaming?: boolean; onClick: () => void };

const AiAssistantPopupPromptShortcutButton = ({ shortcut, isStreaming, onClick }: ShortcutButtonProps) => (
  <AiListButton buttonType={getAiListButtonType(shortcut)} onClick={onClick}>
    {isStreaming ? <AnimatedText text={shortcut.promptText ?? ''} /> : shortcut.promptText}
  </AiListButton>
);

const AiAssistantPromptStreaming = ({ onCancel }: { onCancel: () => void }) => (
  <div className="AiAssistantPromptStreaming">
    <Spinner />
    <span role="status">Working on it...</span>
    <AiButton className="cancel-button ghost" onClick={onCancel}>
      Cancel
    </AiButton>
  </div>
);

type PromptInputProps = {
  className: string;
  text: string;
  placeholder: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
};

function AiAssistantPromptInput({ className, text, placeholder, onChange, onSubmit }: PromptInputProps) {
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
    if (event.key === 'Enter' && !event.shiftKey && !isForInputMethod(event.nativeEvent)) handleSubmit(event);
  }

  return (
    <form className={className} onSubmit={handleSubmit}>
      <textarea
        ref={fieldRef}
        className="PopupTextInput"
        aria-label="Prompt"
        maxLength={MAX_TYPED_TEXT_LENGTH}
        placeholder={placeholder}
        value={text}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={handleKeyDown}
        onPaste={(event) => event.stopPropagation()}
      />
      <StyledButton type="submit" className="primary submit-button" disabled={!text.trim()}>
        <Icon name="ai-submit" />
        Submit
      </StyledButton>
    </form>
  );
}

type PromptFormProps = { store: AiToolStore; conversation: LocalConversationState };

export function AiAssistantPopupPromptFormContent({ store, conversation }: PromptFormProps) {
  const { _id, results, followups, streamingFollowupPrompts, stream, selectedPromptShortcuts: path } = conversation;
  const dispatch = useAppDispatch();
  const root = useAppSelector(getRootPromptShortcut);
  const [text, setText] = useState('');
  const node = path.at(-1) ?? (results.length > 0 ? getFollowupRoot(followups) : root);
  const shortcutType = results.length > 0 ? 'FOLLOW_UP' : 'BUILT_IN';

  function send(shortcuts: PromptShortcut[], typed?: string) {
    const earlierPrompts = results.filter(({ elementType }) => elementType === AiResultType.PROMPT_HISTORY);
    sendAmplitudeEvent({
      eventType: 'Submitted AI prompt',
      eventProperties: { type: typed ? 'CUSTOM' : shortcutType, number: earlierPrompts.length + 1 },
    });

    const messages = constructMessagesFromPromptShortcuts(shortcuts, dispatch);
    if (typed) messages.push(createUserPromptMessage(typed));
    return handlePromptSubmit(store, _id, combineAssistantPromptMessage(messages));
  }

  async function submitText() {
    if (await send(path, text.trim())) setText('');
  }

  function choose(shortcut: PromptShortcut) {
    // A follow-up's text is made from what is on the board.
    const prompt = shortcutType === 'BUILT_IN' ? shortcut.promptText : undefined;
    sendAmplitudeEvent({ eventType: 'Clicked AI prompt shortcut', eventProperties: { type: shortcutType, prompt } });
    if (leadsOn(shortcut)) store.updateConversation(_id, { selectedPromptShortcuts: [...path, shortcut] });
    else void send([...path, shortcut]);
  }

  if (stream) return <AiAssistantPromptStreaming onCancel={() => stream.abort()} />;

  const offered = node.children.filter(({ promptText }) => promptText);
  return (
    <>
      {node.question && <AiModeHeading key={node.question}>{node.question}</AiModeHeading>}
      <div key={`offers-${node.id}`} className="AiButtonList prompt-shortcut-list">
        {offered.map((shortcut) => (
          <AiAssistantPopupPromptShortcutButton
            key={shortcut.id}
            shortcut={shortcut}
            isStreaming={streamingFollowupPrompts}
            onClick={() => choose(shortcut)}
          />
        ))}
      </div>
      {offered.length > 0 && <div className="separator">or</div>}
      <AiAssistantPromptInput
        key={node.id}
        className={classNames('AiAssistantPopupPromptFormContent', { empty: results.length === 0 })}
        text={text}
        placeholder={node.placeholderText ?? DEFAULT_PLACEHOLDER}
        onChange={setText}
        onSubmit={submitText}
      />
    </>
  );
}
