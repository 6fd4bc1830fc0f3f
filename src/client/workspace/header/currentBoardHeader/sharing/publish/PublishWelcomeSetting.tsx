import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { toContentEdit, useDraft } from '#client/element/drafts/useDraft.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import type { ElementContent, ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getShowWelcomeMessage, getWelcomeMessage } from '#common/elements/utils/elementPropertyUtils.ts';
import { PublishSwitch } from './PublishSwitch.tsx';

const MAX_LENGTH = 1000;

type PublishWelcomeSettingProps = { board: ElementLike; onSave: (changes: ElementContent) => void };
type MessageFieldProps = PublishWelcomeSettingProps & { autoFocus: boolean };

/** Saves when it is left, and when the modal or the page closes around it. */
function MessageField({ board, onSave, autoFocus }: MessageFieldProps) {
  const welcomeMessageModifierId = useAppSelector(getCurrentUserId);
  const message = getWelcomeMessage(board) ?? '';
  const [text, setText] = useState<string>();
  const unsavedText = useRef<string>(undefined);
  const getChanges = (welcomeMessage: string) => ({ welcomeMessage, welcomeMessageModifierId });
  const draft = useDraft(() => {
    const elementId = getElementId(board);
    if (unsavedText.current === undefined || !elementId) return undefined;
    return toContentEdit(elementId, getChanges(unsavedText.current), { welcomeMessage: message });
  });

  function change(changed: string | undefined) {
    unsavedText.current = changed;
    setText(changed);
  }

  function save() {
    if (unsavedText.current !== undefined && unsavedText.current !== message) onSave(getChanges(unsavedText.current));
    change(undefined);
    draft.clearIfSaved();
  }
  const saveLatest = useEffectEvent(save);
  useLayoutEffect(() => {
    const handleLeave = () => saveLatest();
    window.addEventListener('beforeunload', handleLeave);
    return () => {
      window.removeEventListener('beforeunload', handleLeave);
      handleLeave();
    };
  }, []);

  return (
    <textarea
      aria-label="Welcome message"
      // biome-ignore lint/a11y/noAutofocus: who has just asked for the message is about to write it
      autoFocus={autoFocus}
      placeholder="Say what this board is about"
      maxLength={MAX_LENGTH}
      value={text ?? message}
      onChange={(event) => {
        change(event.target.value);
        draft.write();
      }}
      onBlur={save}
    />
  );
}

export function PublishWelcomeSetting({ board, onSave }: PublishWelcomeSettingProps) {
  const isShown = Boolean(getShowWelcomeMessage(board));
  const [wasJustSwitchedOn, setWasJustSwitchedOn] = useState(false);

  return (
    <PublishSwitch
      label="Show a welcome message"
      details={isShown && 'Shown to other people on their first visit.'}
      active={isShown}
      onChange={(showWelcomeMessage) => {
        setWasJustSwitchedOn(showWelcomeMessage);
        onSave({ showWelcomeMessage });
      }}
    >
      <MessageField board={board} onSave={onSave} autoFocus={wasJustSwitchedOn} />
    </PublishSwitch>
  );
}
