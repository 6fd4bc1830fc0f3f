import { useEffect, useEffectEvent, useState } from 'react';
import type { ElementContent, ElementLike } from '#common/elements/elementModel.ts';
import { getShowWelcomeMessage, getWelcomeMessage } from '#common/elements/utils/elementPropertyUtils.ts';
import { useAppSelector } from '../../../../../store/storeHooks.ts';
import { getCurrentUserId } from '../../../../../user/currentUserSelector.ts';
import { PublishSwitch } from './PublishSwitch.tsx';

const MAX_LENGTH = 1000;

type SaveProps = { onSave: (changes: ElementContent) => void };

/** Saves when it is left, and when the modal closes around it. */
function MessageField({ message, onSave }: SaveProps & { message: string }) {
  const welcomeMessageModifierId = useAppSelector(getCurrentUserId);
  const [draft, setDraft] = useState<string>();

  function save() {
    if (draft !== undefined && draft !== message) onSave({ welcomeMessage: draft, welcomeMessageModifierId });
    setDraft(undefined);
  }
  const saveLatest = useEffectEvent(save);
  useEffect(() => () => saveLatest(), []);

  return (
    <textarea
      aria-label="Welcome message"
      placeholder="Say what this board is about"
      maxLength={MAX_LENGTH}
      value={draft ?? message}
      onChange={(event) => setDraft(event.target.value)}
      onBlur={save}
    />
  );
}

export function PublishWelcomeSetting({ board, onSave }: SaveProps & { board: ElementLike }) {
  const isShown = Boolean(getShowWelcomeMessage(board));

  return (
    <PublishSwitch
      label="Show a welcome message"
      details={isShown && 'Shown to people who cannot edit, on their first visit.'}
      active={isShown}
      onChange={(showWelcomeMessage) => onSave({ showWelcomeMessage })}
    >
      <MessageField message={getWelcomeMessage(board) ?? ''} onSave={onSave} />
    </PublishSwitch>
  );
}
