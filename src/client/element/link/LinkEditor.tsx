import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { urlValidator } from '#common/validation/validators/textValidators.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import type { IconName } from '../../components/icons/iconSets.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { getMainEditorId, getMainEditorKey } from '../editing/elementEditorUtils.ts';
import type { LinkProps } from './Link.tsx';
import { setLinkElementUrl } from './linkActions.ts';

const TYPE_ICONS: Partial<Record<string, IconName>> = {
  VIDEO: 'link-video-icon',
  AUDIO: 'link-audio-icon',
  MAP: 'link-map-icon',
};

/** A link that has no address yet. */
export function LinkEditor({ element, elementId, isEditing, isEditable, startEditing, stopEditing }: LinkProps) {
  const dispatch = useAppDispatch();
  const inputRef = useRef<HTMLInputElement>(null);
  const [text, setText] = useState('');
  const [isRefused, setIsRefused] = useState(false);

  useEffect(() => {
    if (isEditing) inputRef.current?.focus({ preventScroll: true });
    else inputRef.current?.blur();
  }, [isEditing]);

  function submit() {
    const url = !urlValidator(text.trim(), { allowIPAddress: true }) && toLinkUrl(text);
    setIsRefused(!url && text !== '');
    if (url) dispatch(setLinkElementUrl(elementId, url));
    return Boolean(url);
  }

  function handleKeyDown({ key }: KeyboardEvent) {
    if (key === 'Escape' || (key === 'Enter' && submit())) stopEditing?.();
  }

  const edit = () =>
    startEditing?.({ editorId: getMainEditorId({ element }), editorKey: getMainEditorKey({ element }) });
  // A press that reached the element would end the edit.
  const handlers = isEditing ? { onMouseDown: markEventAsHandled } : { onClick: edit };

  return (
    <div className="LinkEditor" {...handlers}>
      <Icon
        name={isRefused ? 'link-fail' : (TYPE_ICONS[getContentField<string>(element, 'linkType') ?? ''] ?? 'link-icon')}
      />
      <input
        ref={inputRef}
        aria-label="Link address"
        aria-invalid={isRefused}
        placeholder={isEditable ? 'Enter a link URL' : 'Empty link'}
        readOnly={!isEditing}
        tabIndex={isEditing ? 0 : -1}
        spellCheck={false}
        value={text}
        onChange={({ target }) => {
          setText(target.value);
          setIsRefused(false);
        }}
        onKeyDown={handleKeyDown}
        onBlur={submit}
      />
      {isRefused && <p role="alert">Not a valid url</p>}
    </div>
  );
}
