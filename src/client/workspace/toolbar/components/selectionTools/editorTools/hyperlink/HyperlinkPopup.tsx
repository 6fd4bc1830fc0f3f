import { type KeyboardEvent, useEffect, useRef } from 'react';
import { SearchClearButton } from '#client/components/form/SearchClearButton.tsx';
import { isForInputMethod, matchesKeys } from '#client/utils/keyboard/keyBindings.ts';
import { isApple } from '#client/utils/keyboard/keyboardUtility.ts';
import './HyperlinkPopup.scss';

type Props = {
  url: string;
  isRefused: boolean;
  onChange: (url: string) => void;
  /** An empty address removes the link. */
  onSubmit: (url: string) => void;
  onCancel: () => void;
};

export const isHyperlinkKey = (event: globalThis.KeyboardEvent) =>
  matchesKeys(event, isApple() ? 'command+k' : 'ctrl+k');

export function HyperlinkPopup({ url, isRefused, onChange, onSubmit, onCancel }: Props) {
  const inputRef = useRef<HTMLInputElement>(null);

  useEffect(() => {
    function takeFocus() {
      if (document.activeElement !== inputRef.current) inputRef.current?.select();
      inputRef.current?.focus({ preventScroll: true });
    }
    takeFocus();
    // The popup may be hidden until it has found its place.
    const frame = requestAnimationFrame(takeFocus);
    return () => cancelAnimationFrame(frame);
  }, []);

  function handleKeyDown(event: KeyboardEvent) {
    const isCancel = event.key === 'Escape' || isHyperlinkKey(event.nativeEvent);
    if (isForInputMethod(event.nativeEvent) || (!isCancel && event.key !== 'Enter' && event.key !== 'Tab')) return;
    event.preventDefault();
    event.stopPropagation();
    if (isCancel) onCancel();
    else onSubmit(url);
  }

  return (
    <div className="HyperlinkPopup">
      <input
        ref={inputRef}
        type="url"
        className="hyperlink-input"
        placeholder="Enter a URL..."
        aria-label="Link address"
        aria-invalid={isRefused}
        value={url}
        onChange={({ target }) => onChange(target.value.replace(/[\s,]/g, ''))}
        onKeyDown={handleKeyDown}
      />
      <SearchClearButton show={url !== ''} canClear aria-label="Remove link" onClick={() => onSubmit('')} />
      {isRefused && <p role="alert">This address can't be linked.</p>}
    </div>
  );
}
