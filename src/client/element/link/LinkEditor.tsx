import { type KeyboardEvent, type MouseEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getContentField, getUrl } from '#common/elements/utils/elementPropertyUtils.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import type { IconName } from '../../components/icons/iconSets.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { isForInputMethod, isUndo } from '../../utils/keyboard/keyBindings.ts';
import { typingBufferSingleton } from '../../utils/keyboard/typingBufferSingleton.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { toContentEdit, useDraft } from '../drafts/useDraft.ts';
import { getMainEditor } from '../editing/elementEditorUtils.ts';
import { isSelectionAdditive } from '../selection/selectedElementsSelector.ts';
import { isAttemptingMultiSelect } from '../selection/selectionUtils.ts';
import type { LinkProps } from './Link.tsx';
import { parseEnteredUrl, setLinkElementUrl } from './linkActions.ts';

const TYPE_ICONS: Partial<Record<string, IconName>> = {
  VIDEO: 'link-video-icon',
  AUDIO: 'link-audio-icon',
  MAP: 'link-map-icon',
};

const TYPE_QUESTIONS: Partial<Record<string, string>> = {
  VIDEO: 'Enter a link to a video',
  AUDIO: 'Enter a link to a recording',
  MAP: 'Enter a link to a map',
};

const getLinkType = (element: MaybeElement) => getContentField<string>(element, 'linkType') ?? '';
const getDefaultLinkIconName = (element: MaybeElement) => TYPE_ICONS[getLinkType(element)] ?? 'link-icon';

const LinkStateDisplay = ({ element, isRefused }: { element: MaybeElement; isRefused: boolean }) => (
  <span className="LinkStateDisplay">
    <Icon name={isRefused ? 'link-fail' : getDefaultLinkIconName(element)} />
  </span>
);

/** The field for a link's first address, or for another one. Leaving it takes what is in it; Escape does not. */
export function LinkEditor({ element, elementId, isEditing, isEditable, startEditing, stopEditing }: LinkProps) {
  const { dispatch, getState } = useAppStore();
  const inputRef = useRef<HTMLInputElement>(null);
  const savedUrl = getUrl(element) ?? '';
  const [text, setText] = useState(savedUrl);
  const [isRefused, setIsRefused] = useState(false);
  const isChanged = useRef(false);
  const draft = useDraft(() => {
    const url = isChanged.current && parseEnteredUrl(text);
    return url && url !== savedUrl ? toContentEdit(elementId, { url }, { url: savedUrl }) : undefined;
  });

  /** Answers whether the text is an address. */
  function submit(entered = text) {
    const url = parseEnteredUrl(entered);
    setIsRefused(!url && entered !== '');
    if (url && url !== savedUrl && isChanged.current) dispatch(setLinkElementUrl(elementId, url));
    isChanged.current = false;
    draft.clearIfSaved();
    return Boolean(url);
  }

  const takeEarlyTyping = useEffectEvent(() => {
    const [typed, ...afterReturn] = typingBufferSingleton.getChars().split('\n');
    typingBufferSingleton.clear();
    if (!typed) return;
    isChanged.current = true;
    setText(typed);
    if (afterReturn.length > 0 && submit(typed)) stopEditing?.();
  });

  const submitChange = useEffectEvent(() => isChanged.current && submit());
  useEffect(() => {
    if (!isEditing) return inputRef.current?.blur();
    inputRef.current?.focus({ preventScroll: true });
    inputRef.current?.select();
    takeEarlyTyping();
    const handleLeave = () => void submitChange();
    window.addEventListener('beforeunload', handleLeave);
    return () => {
      window.removeEventListener('beforeunload', handleLeave);
      handleLeave();
    };
  }, [isEditing]);

  function cancel() {
    isChanged.current = false;
    draft.clearIfSaved();
    setText(savedUrl);
    setIsRefused(false);
    stopEditing?.();
  }

  function handleKeyDown(event: KeyboardEvent) {
    const { key, nativeEvent } = event;
    if (isForInputMethod(nativeEvent)) return;
    if (isUndo(nativeEvent) && !isChanged.current && text === savedUrl) {
      // There is no typing to take back, but a new link.
      event.preventDefault();
      stopEditing?.();
      dispatch(undoAction());
    } else if (key === 'Escape') cancel();
    else if (key === 'Enter' && submit()) stopEditing?.();
  }

  function edit(event: MouseEvent) {
    // Whoever adds the link to a selection goes on with that.
    if (isAttemptingMultiSelect(event) || isSelectionAdditive(getState())) return;
    startEditing?.(getMainEditor({ element }));
  }
  // A press that reached the element would end the edit.
  const handlers = isEditing ? { onMouseDown: markEventAsHandled } : { onClick: edit };

  return (
    <div className="LinkEditor" {...handlers}>
      <LinkStateDisplay {...{ element, isRefused }} />
      <input
        ref={inputRef}
        aria-label="Link address"
        aria-invalid={isRefused}
        placeholder={isEditable ? (TYPE_QUESTIONS[getLinkType(element)] ?? 'Enter a link URL') : 'Empty link'}
        readOnly={!isEditing}
        tabIndex={isEditing ? 0 : -1}
        spellCheck={false}
        value={text}
        onChange={({ target }) => {
          isChanged.current = true;
          setText(target.value);
          draft.write();
          setIsRefused(false);
        }}
        onKeyDown={handleKeyDown}
      />
      {isRefused && <p role="alert">Not a valid url</p>}
    </div>
  );
}
