import { type ClipboardEvent, type SyntheticEvent, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useAppStore } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { isForInputMethod } from '#client/utils/keyboard/keyBindings.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import type { Bounds } from '#common/table/tableCellSelectionUtils.ts';
import { getCopiedTableText } from '../copiedTableText.ts';
import { copyCells } from '../tableClipboard.ts';
import { getGridArea } from './CellArea.tsx';
import { getGridKeyAction } from './gridKeys.ts';
import { getReturnAfterTab } from './gridNavigation.ts';

type GridInputProps = {
  elementId: string;
  /** The bounds of the cell that typing goes into. */
  bounds: Bounds;
  label: string;
  /** Whether it holds the keyboard for the row that is only outlined. */
  isInNewRow: boolean;
  /** Answers whether the key has been taken. */
  onKey: (event: KeyboardEvent) => boolean;
  onOpenCell: (typed?: string) => void;
  onPaste: (text: string) => void;
};

export const GRID_INPUT_SELECTOR = '.GridInput';

/** Holds the keyboard for the selected cells. It is a real text field, so that input methods and the clipboard work. */
export function GridInput({ elementId, bounds, label, isInNewRow, onKey, onOpenCell, onPaste }: GridInputProps) {
  const { dispatch, getState } = useAppStore();
  const inputRef = useRef<HTMLTextAreaElement>(null);

  useLayoutEffect(() => inputRef.current?.focus({ preventScroll: true }), []);

  function handleKeyDown(event: KeyboardEvent) {
    if (isForInputMethod(event)) return;
    const isReturn = event.key === 'Enter';
    const cell = { row: bounds.row.first, col: bounds.col.first };
    const action =
      getGridKeyAction(elementId, event) ?? (isReturn ? getReturnAfterTab(getState(), elementId, cell) : undefined);
    if (!action && !isReturn && event.key !== 'F2') return;

    event.preventDefault();
    event.stopPropagation();
    if (onKey(event)) return;
    if (action) dispatch(action);
    else if (!hasCommandModifier(event)) onOpenCell();
  }

  // When a popup or a menu has gone, nothing has the focus, and the next key reaches only the page.
  const takeStrayKey = useEffectEvent((event: KeyboardEvent) => {
    if (event.target !== document.body) return;
    inputRef.current?.focus({ preventScroll: true });
    handleKeyDown(event);
  });

  useEffect(() => {
    const listening = new AbortController();
    window.addEventListener('keydown', (event) => takeStrayKey(event), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, []);

  function takeTypedText({ currentTarget, nativeEvent }: SyntheticEvent<HTMLTextAreaElement>) {
    const typed = currentTarget.value;
    if (!typed || (nativeEvent instanceof InputEvent && nativeEvent.isComposing)) return;
    currentTarget.value = '';
    onOpenCell(typed);
  }

  function handleCopy(event: ClipboardEvent) {
    if (isInNewRow) return;
    event.preventDefault();
    const { text, html } = dispatch(copyCells(elementId, { cut: event.type === 'cut' }));
    event.clipboardData.setData('text/plain', text);
    event.clipboardData.setData('text/html', html);
  }

  function handlePaste(event: ClipboardEvent) {
    event.preventDefault();
    const [text, html] = ['text/plain', 'text/html'].map((type) => event.clipboardData.getData(type));
    onPaste(getCopiedTableText({ html, text }) ?? text);
  }

  return (
    <textarea
      ref={inputRef}
      className={classNames('GridInput', { 'new-row': isInNewRow })}
      style={{ gridArea: getGridArea(bounds) }}
      aria-label={label}
      placeholder=" "
      onKeyDown={(event) => handleKeyDown(event.nativeEvent)}
      onInput={takeTypedText}
      onCompositionEnd={takeTypedText}
      onCopy={handleCopy}
      onCut={handleCopy}
      onPaste={handlePaste}
    />
  );
}
